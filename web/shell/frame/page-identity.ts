import { computed } from '@preact/signals';
import { WORDS } from '#ui/common-words.ts';
import { appCatalogue, appLabel } from '../apps/app-catalogue.ts';
import { ownsPath } from '../apps/app-rules.ts';
import { currentPage } from '../current-page.ts';

/** The name that the page goes by in the sidebar and in the window's title. */
export const pageTitle = computed(() => {
  const { title, module } = currentPage.value;
  if (title) return title();
  if (module === 'settings') return WORDS.settings();
  const app = appCatalogue.find((entry) => ownsPath(entry, `/${module}/`));
  return app ? appLabel(app) : 'Vexla Business';
});
