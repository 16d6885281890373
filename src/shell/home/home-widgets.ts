/*
 * Turns the widget placements of the shell data into items that the home screen's grid can lay
 * out. `HOME_WIDGETS` ties a widget id to its component and to the check that says whether the
 * user's preferences allow it; `homeWidgetItems` passes each placement through that table.
 */
import { h, type Component } from 'vue'
import {
  isAnniversaryWidgetEnabled,
  isCharacterCardWidgetEnabled,
} from '@/characters/life/data/home-widget-switches'
import type { ShellWidgetPlacement } from '@/core/shell-profile/shell-data'
import { optionalPart } from '@/ui/loading/optional-part'
import CharacterHomeWidget from './widgets/CharacterHomeWidget.vue'
import HomeWidgetCard from './widgets/HomeWidgetCard.vue'

export type HomeWidgetSize = ShellWidgetPlacement['size']

export interface HomeWidgetItem {
  kind: 'widget'
  key: string
  component: Component
  size: HomeWidgetSize
  sizeClass: string
}

interface HomeWidget {
  component: Component
  isEnabled: (uiPrefs: unknown) => boolean
}

/** It needs the friends, and with them the whole chat: the card stands empty until they have come. */
const AnniversaryHomeWidget = optionalPart(() => import('./widgets/AnniversaryHomeWidget.vue'), {
  loadingComponent: () =>
    h(HomeWidgetCard, { tone: 'dark', photoUrl: null, photoPosition: { x: 50, y: 50 } }),
  delay: 0,
})

/**
 * The ids come from the placements as data, hence the `undefined` in the type: a lookup may find
 * nothing.
 */
const HOME_WIDGETS: Record<string, HomeWidget | undefined> = {
  anniversary: {
    component: AnniversaryHomeWidget,
    isEnabled: isAnniversaryWidgetEnabled,
  },
  character_card: {
    component: CharacterHomeWidget,
    isEnabled: isCharacterCardWidgetEnabled,
  },
}

/** The widgets to show, in the persona's order; unknown and switched-off ones are left out. */
export function homeWidgetItems(placements: ShellWidgetPlacement[], uiPrefs: unknown): HomeWidgetItem[] {
  return placements.flatMap(({ widgetId, size }, position) => {
    // Without `hasOwn`, an id such as 'toString' would find what every object inherits.
    const widget = Object.hasOwn(HOME_WIDGETS, widgetId) ? HOME_WIDGETS[widgetId] : undefined
    if (!widget?.isEnabled(uiPrefs)) return []
    // The position keeps two placements of one widget apart, as in 'anniversary:0' and
    // 'anniversary:2'. It also counts placements that are left out, so switching one widget off
    // doesn't change the keys of the others.
    const key = `${widgetId}:${position}`
    return [{ kind: 'widget', key, component: widget.component, size, sizeClass: `is-size-${size}` }]
  })
}
