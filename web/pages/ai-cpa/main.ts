/*
 * Registers the page's three sections and its upload action with the shell. The views, the
 * published functions and the upload code sit behind dynamic imports, so their modules are asked
 * for when those functions are called and not when the page starts. The title and labels are
 * functions too, so their words are looked up at the time of the call.
 */
import { Bot, Building2, FileSpreadsheet, Upload } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { ToolsModes } from '#features/financial-data/tools-modes.tsx';
import { startModulePage } from '#shell/start-module-page.tsx';

startModulePage({
  module: 'ai-cpa',
  published: () => import('./published.ts'),
  title: () => lang('Tools', 'Zana'),
  Banner: ToolsModes,
  sections: [
    {
      id: 'statements',
      label: () => lang('Financial Statements', 'Taarifa za Fedha'),
      icon: FileSpreadsheet,
      view: () => import('./statements/financial-statements.tsx'),
      firstReads: [
        '/accounting/reports/cash-flow?tenantId=:tenant&periodStart=:year-01-01&periodEnd=:today',
        '/reporting/executive-dashboard?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:todayT23:59:59.999Z',
        '/accounting/reports/profit-loss?tenantId=:tenant&periodStart=:year-01-01&periodEnd=:today',
        '/accounting/reports/balance-sheet?tenantId=:tenant&periodStart=:year-01-01&periodEnd=:today',
        '/accounting/trial-balance?tenantId=:tenant&periodStart=1901-01-01T00:00:00.000Z&periodEnd=:todayT23:59:59.999Z',
      ],
    },
    {
      id: 'company',
      label: () => lang('Company Profile', 'Wasifu wa Kampuni'),
      icon: Building2,
      // Four of the reads below are the same, letter for letter, as in the statements section.
      // Cash flow is left out, and employees, stock balances and items are added.
      view: () => import('./company/company-profile.tsx'),
      firstReads: [
        '/reporting/executive-dashboard?tenantId=:tenant&periodStart=:year-01-01T00:00:00.000Z&periodEnd=:todayT23:59:59.999Z',
        '/accounting/reports/profit-loss?tenantId=:tenant&periodStart=:year-01-01&periodEnd=:today',
        '/accounting/reports/balance-sheet?tenantId=:tenant&periodStart=:year-01-01&periodEnd=:today',
        '/accounting/trial-balance?tenantId=:tenant&periodStart=1901-01-01T00:00:00.000Z&periodEnd=:todayT23:59:59.999Z',
        '/hr-payroll/employees?tenantId=:tenant',
        '/inventory/stock-balances?tenantId=:tenant',
        '/inventory/items?tenantId=:tenant',
      ],
    },
    {
      id: 'ai',
      label: () => lang('AI Research Assistant', 'Msaidizi wa Utafiti wa AI'),
      icon: Bot,
      view: () => import('./assistant/research-assistant.tsx'),
    },
  ],
  actions: {
    cpaUploadDocument: {
      label: () => lang('Upload Document', 'Pakia Hati'),
      icon: Upload,
      linkable: true,
      // The key of this action is the name that published.ts passes to runPageAction, so the two
      // must be renamed together.
      run: async () => (await import('./assistant/upload-document.tsx')).cpaUploadDocument(),
    },
  },
  // Every figure is a resource, and resources follow a switch of branch by themselves.
  reloadData: () => undefined,
});
