import '@/ui/styles/base.css'
import '@phosphor-icons/web/bold/style.css'
