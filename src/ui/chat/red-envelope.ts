import redEnvelope from './red-envelope.svg'

/** Stands for red packets in chats, collections and lists. */
export const RED_ENVELOPE_CHAT_IMAGE_URL = redEnvelope
