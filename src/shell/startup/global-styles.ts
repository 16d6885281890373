import '@/ui/styles/base.css'
import '@phosphor-icons/web/bold/style.css'
// Filled icons mark what is chosen, in every app.
import '@phosphor-icons/web/fill/style.css'
