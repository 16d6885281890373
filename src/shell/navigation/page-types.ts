import type { TransitionOption } from './page-operations'

/** App ids with their pages; `shell/registered-pages.ts` enters them. */
// eslint-disable-next-line typescript/no-empty-object-type
export interface RegisteredPages {}

type AppId = keyof RegisteredPages
type PageName<App extends AppId> = keyof RegisteredPages[App] & string

/** What a page wants to be told: the props of its component, without what every component takes. */
export type PageProps<Page> = Page extends { loader: () => Promise<{ default: infer Component }> }
  ? Component extends new (...args: never[]) => { $props: infer Props }
    ? Omit<Props, `on${Capitalize<string>}` | 'key' | 'ref' | 'class' | 'style' | `ref_${string}`>
    : Record<string, unknown>
  : Record<string, unknown>

type Rest<Props> =
  Record<never, never> extends Props
    ? [props?: Props, options?: TransitionOption]
    : [props: Props, options?: TransitionOption]

/** Opens a page by its names, checked against what is registered. */
export type OpenKnownPage = <App extends AppId, Name extends PageName<App>>(
  appId: App,
  pageName: Name,
  ...rest: Rest<PageProps<RegisteredPages[App][Name]>>
) => void
