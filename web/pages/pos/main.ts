/*
 * Starts the POS page with its reports section and its record search, whose code is imported only
 * when first needed. Once ready, it loads the exchange rates for members who may open the reports,
 * and shows the others a notice.
 */
import { ChartColumn } from 'lucide-preact';
import { currentRates } from '#core/exchange-rates.ts';
import { lang } from '#core/language.ts';
import { canOpenPosReports, showPosAppNotice } from '#core/session/landing/access.ts';
import { startModulePage } from '#shell/start-module-page.tsx';

startModulePage({
  module: 'pos',
  sections: [
    {
      id: 'reports',
      label: () => lang('POS Reports', 'Ripoti za POS'),
      icon: ChartColumn,
      view: () => import('./report/pos-dashboard.tsx'),
    },
  ],
  searchRecords: async (query) => (await import('./search-records.ts')).searchRecords(query),
  onReady: () => (canOpenPosReports() ? currentRates.load() : showPosAppNotice()),
});
