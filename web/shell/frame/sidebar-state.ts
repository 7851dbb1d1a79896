import { computed, signal } from '@preact/signals';
import { readStored, writeStored } from '#core/storage/storage.ts';
import { hasSectionRail } from '../current-page.ts';

const COLLAPSED_KEY = 'vexla-sidebar-collapsed';

const railHidden = signal(readStored(COLLAPSED_KEY) === '1');
// Not stored: signing in must not open on the whole catalogue of apps.
const appListHidden = signal(true);

export const sidebarCollapsed = computed(() => (hasSectionRail.value ? railHidden.value : appListHidden.value));

/** On a phone, or while it is collapsed, the sidebar slides over the page. */
export const drawerOpen = signal(false);

export function closeDrawer(): void {
  drawerOpen.value = false;
}

export function setSidebarCollapsed(collapsed: boolean): void {
  closeDrawer();
  if (hasSectionRail.peek()) {
    railHidden.value = collapsed;
    writeStored(COLLAPSED_KEY, collapsed ? '1' : null);
  } else {
    appListHidden.value = collapsed;
  }
}
