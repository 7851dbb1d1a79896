/*
 * Puts the reports into the sidebar as one section with a child for each category and, below that,
 * one for each report, and opens the report that a record link names. The ids carry the prefixes
 * `rcat:` and `rpt:`, which the view compares with the active section to decide what to draw.
 */
import { ChartColumn } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { canViewReports } from '#features/report-access.ts';
import type { FolderNavigation } from '#shell/sections/join-navigation.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { listedReports, reportCategories } from './catalogue.ts';

const view = () => import('./reports-center.tsx');

function openLinkedReport(linked: string): void {
  // 'cashflow' in a link becomes 'cf', the key under which the report is listed; other keys stay
  // as they are.
  const key = linked === 'cashflow' ? 'cf' : linked;
  // An unknown key ends here without a word. For a listed one the message below appears only if
  // `showSection` did not open it.
  if (!listedReports.some((report) => report.key === key) || showSection(`rpt:${key}`)) return;
  toast(
    lang(
      'Reports need an admin or CPA / Accountant role. Ask an owner to change your role in Settings → Team.',
      'Ripoti zinahitaji jukumu la msimamizi au CPA / Mhasibu. Mwombe mmiliki abadilishe jukumu lako katika Mipangilio → Timu.',
    ),
    'error',
  );
}

export const navigation: FolderNavigation = {
  sections: [
    {
      id: 'reports',
      label: () => lang('Reports Center', 'Kituo cha Ripoti'),
      icon: ChartColumn,
      // Each report and category is told by what stands before its colon, long before this list is there.
      aliases: ['rpt', 'rcat'],
      visible: () => canViewReports('finance'),
      view,
      children: reportCategories.map((category) => ({
        id: `rcat:${category.key}`,
        label: category.title,
        icon: category.icon,
        view,
        children: category.reports.map(({ key, name, icon }) => ({ id: `rpt:${key}`, label: name, icon })),
      })),
    },
  ],
  recordOpeners: { report: openLinkedReport },
};
