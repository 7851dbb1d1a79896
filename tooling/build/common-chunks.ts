/**
 * The chunks that many pages share, the most widely used first. Each holds the files named here, under `web/`, and
 * whatever those import that no earlier chunk holds. So what a page imports never changes them.
 */
export const COMMON_CHUNKS: Record<string, string[]> = {
  shell: [
    'shell/start-module-page.tsx',
    // What nearly every list and dashboard is drawn with.
    'core/time/dates.ts',
    'core/exchange-rates.ts',
    'core/session/company-data.ts',
    'core/time/fiscal-year.ts',
    'core/money.ts',
    'ui/display/badge.tsx',
    'ui/display/card.tsx',
    'ui/common-words.ts',
    'ui/display/facts.tsx',
    'ui/screen/filter-select.tsx',
    'ui/display/item-list.tsx',
    'ui/display/kpi-card.tsx',
    'ui/screen/layout.tsx',
    'ui/feedback/notice.tsx',
    'ui/feedback/progress.tsx',
    'ui/actions/run-request.ts',
    'ui/screen/screen.tsx',
    'ui/table/columns.tsx',
    'ui/table/record-list.tsx',
    'ui/screen/tabs.tsx',
    'ui/display/text.tsx',
    'ui/vocabulary.ts',
    // A few lines each, and in wide use: cheaper here than as requests of their own.
    '../contract/accounting/document-status.ts',
    '../contract/accounting/payment-source.ts',
    '../contract/accounting/status-names.ts',
    '../contract/auth/permissions.ts',
    '../contract/email-address.ts',
    '../contract/inventory/stock.ts',
    '../contract/teamwork/project-name.ts',
    '../contract/wording.ts',
    'core/files/base64.ts',
    'core/files/file-size.ts',
    'core/requests/joined.ts',
    'core/time/polling.ts',
    'core/session/rights.ts',
    'core/storage/tenant-blob.ts',
    'core/uuid.ts',
    'features/chat/host-page.ts',
    'features/report-access.ts',
    'features/team/team-members.ts',
    'shell/sections/join-navigation.ts',
    'ui/actions/copy-text.ts',
    'ui/theme/tone.ts',
  ],
  // Every page loads it after its data, so none of it may travel with one page's code.
  surface: ['shell/surface/surface-services.ts', 'widgets/notification-bell/notification-panel.tsx'],
  forms: [
    'ui/form/choice-field.tsx',
    'ui/form/date-field.tsx',
    'ui/form/form-dialog.tsx',
    'ui/form/form-layout.tsx',
    'ui/form/number-field.tsx',
    'ui/form/picker-field.tsx',
    'ui/form/select-field.tsx',
    'ui/form/suggest-field.tsx',
    'ui/form/text-field.tsx',
    'ui/form/tick-field.tsx',
  ],
  charts: ['ui/charts/bar-chart.tsx', 'ui/charts/donut-chart.tsx', 'ui/charts/line-chart.tsx'],
  output: [
    'core/files/csv.ts',
    'core/files/file-size.ts',
    'core/files/save-file.ts',
    'documents/output/addresses.ts',
    'documents/output/document-window.ts',
  ],
  statements: [
    'features/financial-data/restate.ts',
    'features/financial-data/snapshot.ts',
    'ui/period/period-picker.tsx',
  ],
};

/** Those that every module page loads. */
export const EVERY_PAGE_CHUNKS = ['rolldown-runtime', 'shell'];
