/*
 * Starts the reporting module's page and declares its sections, with their labels, icons, access
 * and views. Views are loaded through `import()` inside functions, so a section's code is fetched
 * when its function is called and not with this page. The business reports appear as children
 * built from `REPORT_LIST`, which comes without the builders.
 */
import { Activity, ChartColumn, Download, Gauge, Landmark } from 'lucide-preact';
import { FINANCE_ROLES } from '#contract/reporting/report-export.ts';
import { lang } from '#core/language.ts';
import { hasRole } from '#core/session/landing/access.ts';
import { ToolsModes } from '#features/financial-data/tools-modes.tsx';
import { startModulePage } from '#shell/start-module-page.tsx';
import { WORDS } from '#ui/common-words.ts';
import { REPORT_LIST, reportSection } from './business-reports/report-list.ts';

/**
 * A function, so the role is looked up at each call and not fixed when the module loads.
 */
const isFinanceStaff = () => hasRole(...FINANCE_ROLES);

/**
 * Shared by the executive, financial and operations sections; the export and business report
 * sections declare no first reads.
 */
const BOOKS_READS = [
  '/reporting/executive-dashboard?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:todayT23:59:59.999Z',
  '/accounting/accounts?tenantId=:tenant',
  '/accounting/trial-balance?tenantId=:tenant',
  '/accounting/reports/profit-loss?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:todayT23:59:59.999Z',
  '/accounting/reports/balance-sheet?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:todayT23:59:59.999Z',
];

startModulePage({
  module: 'reporting',
  published: () => import('#features/financial-data/published.tsx'),
  title: () => lang('Tools', 'Zana'),
  Banner: ToolsModes,
  sections: [
    {
      id: 'executive',
      label: () => lang('Executive', 'Uongozi'),
      icon: Gauge,
      view: () => import('./overview/executive-overview.tsx'),
      firstReads: BOOKS_READS,
    },
    {
      id: 'financial',
      label: () => lang('Financial', 'Fedha'),
      icon: Landmark,
      visible: isFinanceStaff,
      view: () => import('./overview/income-statement.tsx'),
      firstReads: BOOKS_READS,
    },
    {
      id: 'operations',
      label: () => lang('Operations', 'Uendeshaji'),
      icon: Activity,
      view: () => import('./overview/operations.tsx'),
      firstReads: BOOKS_READS,
    },
    {
      id: 'export',
      label: WORDS.export,
      icon: Download,
      visible: isFinanceStaff,
      view: () => import('./exports/export-cards.tsx'),
    },
    {
      id: 'detailed',
      aliases: ['reports'],
      label: () => lang('Business Reports', 'Ripoti za Biashara'),
      icon: ChartColumn,
      visible: isFinanceStaff,
      // The children's ids come from `reportSection`, the same function the hub uses to open a
      // report and to tell which one is open. Both sides must keep to it.
      view: () => import('./business-reports/report-hub.tsx'),
      children: REPORT_LIST.map(({ key, label, icon }) => ({ id: reportSection(key), label, icon })),
    },
  ],
  // Every figure is a resource, and resources follow a switch of branch by themselves.
  reloadData: () => undefined,
});
