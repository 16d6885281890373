import { chatSendErrorText, sendErrorMessage } from '@/ui/chat/chat-send-errors'

export const callErrorText = (error: unknown): string => chatSendErrorText(sendErrorMessage(error))

/** What the voice session's end means to the user. */
export const sessionErrorText = (code: string): string =>
  /asr|transcript/i.test(code) ? '语音识别连接异常，请重新拨打' : '通话连接异常，请重试'
