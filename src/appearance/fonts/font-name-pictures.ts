import privateChat from './names/privateChat.png'
import velmoraCore from './names/velmoraCore.png'
import waFu from './names/waFu.png'

/** Each font's name, written in it, for those who haven't fetched it yet. */
export const FONT_PREVIEW_IMAGES: Readonly<Record<string, string | undefined>> = {
  privateChat,
  velmoraCore,
  waFu,
}
