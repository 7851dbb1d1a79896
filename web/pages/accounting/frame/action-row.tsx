import { Plus } from 'lucide-preact';
import type { ModuleSlug } from '#contract/company/module-keys.ts';
import { lang } from '#core/language.ts';
import { activeSection, moduleLink, runPageAction } from '#core/page-navigation.ts';
import { hasAppAccess } from '#core/session/landing/access.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { pageActions } from '#shell/current-page.ts';
import { askAndGoTo } from '#shell/links/leaving.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { type Action, Menu } from '#ui/actions/menu.tsx';
import { WORDS } from '#ui/common-words.ts';
import { present } from '#ui/present.ts';
import type { ScreenTools } from '#ui/screen/screen.tsx';
import { FiscalEyebrow, TimeframeControl } from '../timeframe/timeframe-control.tsx';
import './action-row.css';

/** The timeframe changes nothing in these, nor in a report, which has a period of its own. */
const UNDATED_SECTIONS = new Set([
  'contract-sales',
  'customers',
  'vendors',
  'recurring-invoices',
  'recurring-bills',
  'paid-advances',
  'loans',
  'bulk-update',
  'currency-adjustments',
  'transaction-locking',
  'trash',
  'coa',
]);

function opens(action: string, label: string): Action | undefined {
  const declared = pageActions.value.get(action);
  return declared && { label, icon: declared.icon, run: () => runPageAction(action) };
}

function goesTo(module: ModuleSlug, label: string): Action | false {
  return hasAppAccess(module.replace('-', '_')) && { label, run: () => askAndGoTo(pageAddress(moduleLink(module))) };
}

function under(heading: string, actions: (Action | false | undefined)[]): Action[] {
  return present(actions).map((action, index) => (index === 0 ? { ...action, heading } : action));
}

const quotation = () => opens('openNewQuoteModal', lang('Quotation', 'Nukuu'));
const invoice = () => opens('openNewInvoiceModal', WORDS.invoice());

function newMenu(): Action[] {
  return [
    ...under(lang('Sales & Revenue', 'Mauzo na Mapato'), [
      quotation(),
      invoice(),
      opens('openNewReceiptModal', lang('Payment', 'Malipo')),
      goesTo('tra-vfd', 'TRA VFD'),
      opens('openNewSalesReceiptModal', WORDS.receipt()),
      opens('openNewRecurringInvoiceModal', lang('Recurring Invoice', 'Ankara ya kujirudia')),
    ]),
    ...under(lang('Purchases & Expenses', 'Manunuzi na Matumizi'), [
      opens('openNewExpenseModal', lang('Expense', 'Matumizi')),
      opens('openNewPurchaseOrderModal', lang('Purchase Order', 'Oda ya Manunuzi')),
      opens('openNewBillModal', lang('Bill', 'Bili')),
      opens('openNewRecurringBillModal', lang('Recurring Bill', 'Bili ya kujirudia')),
      goesTo('inventory', lang('Inventory', 'Stoki')),
      opens('openNewVendorModal', WORDS.supplier()),
    ]),
  ];
}

const newGroup = () => ({ id: 'accTxnDd', icon: Plus, label: lang('New', 'Mpya'), actions: newMenu() });

/** Beside the title of every section: the timeframe and the ways to start a document. */
export function sectionTools(): ScreenTools {
  const isUndated = activeSection.value.startsWith('rpt:') || UNDATED_SECTIONS.has(activeSection.value);
  return { Filter: isUndated ? undefined : TimeframeControl, actions: [newGroup()] };
}

/** The dashboard's heading: the page's title with the same tools, and the two commonest documents. */
export function ActionRow() {
  if (activeSection.value !== 'dashboard') return null;
  return (
    <div class="accounting-actions">
      <hgroup class="accounting-hero">
        <FiscalEyebrow />
        <h1>
          {lang('Accounting', 'Uhasibu')} <small>{lang('your company’s books', 'vitabu vya kampuni yako')}</small>
        </h1>
        <p>
          {lang(
            'Sales, purchases, and your full revenue cycle in one view.',
            'Mauzo, manunuzi na mzunguko wote wa mapato yako mahali pamoja.',
          )}
        </p>
      </hgroup>
      <TimeframeControl />
      <ActionButtons actions={[quotation(), invoice()]} size="medium" />
      <Menu {...newGroup()} />
    </div>
  );
}
