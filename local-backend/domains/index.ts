import type { CreateDomain } from '../context'

/** Every subject of the server; each is a file of its own beside this one. */
export const domains: CreateDomain[] = []
