import { config } from '@vue/test-utils'
import { displayText } from '@/platform/display/display-text'

config.global.mocks = { $text: displayText }
