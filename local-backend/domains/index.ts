import type { CreateDomain } from '../context'
import { accounts } from './accounts'
import { ads } from './ads'
import { aiDrafts } from './ai-drafts'
import { appearance } from './appearance'
import { assistant } from './assistant'
import { autoPostPrefs } from './auto-post-prefs'
import { batteryStore } from './battery-store'
import { beautyPackages } from './beauty-packages'
import { autoTriggerPrefs } from './auto-trigger-prefs'
import { bonds } from './bonds'
import { calls } from './calls'
import { characterEditor } from './character-editor'
import { characters } from './characters'
import { chat } from './chat'
import { chatSearch } from './chat-search'
import { clientDialogs } from './client-dialogs'
import { clientSettings } from './client-settings'
import { cloudInference } from './cloud-inference'
import { collect } from './collect'
import { compliance } from './compliance'
import { contentReports } from './content-reports'
import { contentTranslations } from './content-translations'
import { coupleSelfie } from './couple-selfie'
import { coupons } from './coupons'
import { dailyReward } from './daily-reward'
import { detailCompletions } from './detail-completions'
import { editorTemplates } from './editor-templates'
import { engagement } from './engagement'
import { eventMemory } from './event-memory'
import { feedback } from './feedback'
import { friendcircle } from './friendcircle'
import { friendRequests } from './friend-requests'
import { friends } from './friends'
import { groups } from './groups'
import { historyMoves } from './history-moves'
import { imageLenses } from './image-lenses'
import { imageReview } from './image-review'
import { imageSummaries } from './image-summaries'
import { letters } from './letters'
import { living } from './living'
import { marketplace } from './marketplace'
import { media } from './media'
import { meet } from './meet'
import { memories } from './memories'
import { memorySync } from './memory-sync'
import { messageMedia } from './message-media'
import { moments } from './moments'
import { monthlyTrial } from './monthly-trial'
import { officialLinks } from './official-links'
import { inviteRewards } from './invite-rewards'
import { partnerProgram } from './partner-program'
import { pet } from './pet'
import { proactivePrompt } from './proactive-prompt'
import { proactiveSettings } from './proactive-settings'
import { prompts } from './prompts'
import { referencePhotos } from './reference-photos'
import { scopedPrefs } from './scoped-prefs'
import { share } from './share'
import { shell } from './shell'
import { stickers } from './stickers'
import { story } from './story'
import { tarvo } from './tarvo'
import { taskRewards } from './task-rewards'
import { telemetry } from './telemetry'
import { smallCommands } from './small-commands'
import { speech } from './speech'
import { themes } from './themes'
import { todo } from './todo'
import { ttsVoices } from './tts-voices'
import { uiFonts } from './ui-fonts'
import { updateNotes } from './update-notes'
import { userSettings } from './user-settings'
import { veridezi } from './veridezi'
import { wallet } from './wallet'
import { wallpapers } from './wallpapers'
import { wishes } from './wishes'
import { worldbooks } from './worldbooks'
import { writerCustoms } from './writer-customs'
import { writerPortraits } from './writer-portraits'

/** Every subject of the server; each is a file of its own beside this one. */
export const domains: CreateDomain[] = [
  accounts,
  compliance,
  characters,
  characterEditor,
  editorTemplates,
  worldbooks,
  memories,
  memorySync,
  media,
  imageSummaries,
  speech,
  ttsVoices,
  share,
  referencePhotos,
  imageReview,
  imageLenses,
  writerPortraits,
  writerCustoms,
  living,
  chat,
  friends,
  friendRequests,
  calls,
  shell,
  engagement,
  chatSearch,
  contentTranslations,
  groups,
  scopedPrefs,
  telemetry,
  messageMedia,
  stickers,
  wallet,
  batteryStore,
  themes,
  wallpapers,
  appearance,
  beautyPackages,
  uiFonts,
  prompts,
  clientDialogs,
  clientSettings,
  dailyReward,
  monthlyTrial,
  moments,
  bonds,
  autoPostPrefs,
  userSettings,
  proactiveSettings,
  proactivePrompt,
  autoTriggerPrefs,
  eventMemory,
  updateNotes,
  officialLinks,
  cloudInference,
  feedback,
  contentReports,
  inviteRewards,
  taskRewards,
  partnerProgram,
  coupons,
  ads,
  todo,
  assistant,
  pet,
  marketplace,
  wishes,
  aiDrafts,
  historyMoves,
  detailCompletions,
  friendcircle,
  veridezi,
  story,
  meet,
  collect,
  letters,
  tarvo,
  smallCommands,
  coupleSelfie,
]
