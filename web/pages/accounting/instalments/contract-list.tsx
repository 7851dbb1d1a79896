/*
 * Lists the contracts in a table that can be searched and filtered, leaving the mechanics to
 * RecordList and supplying the rules. The chosen filter lives in a module-level signal, so it
 * survives leaving the list and coming back. Paid, balance and lateness are read from `position`,
 * which may be absent, so each reader allows for that. A click on a row opens the contract, while
 * Receive passes the contract and its position as one object to the payment dialog.
 */
import { signal } from '@preact/signals';
import type { ServedContract } from '#contract/accounting/instalment-requests.ts';
import { isOpen } from '#contract/accounting/instalment-rules.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { formatCalendarDate } from '#core/time/dates.ts';
import { WORDS } from '#ui/common-words.ts';
import { amountColumn, badgeColumn, type Column, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { openContract } from './contract/contract-detail.tsx';
import { receivePayment } from './contract/payment-dialog.tsx';
import { contracts } from './instalment-requests.ts';
import { categories, statuses } from './instalment-terms.ts';

/** `open`, `all`, or statuses joined by commas. */
const chosenFilter = signal('open');

/**
 * Built on each call so that the labels are looked up when the list is drawn. The values are read
 * by passesFilter: a joined value must use the exact status names with no space after the comma,
 * as nothing trims them.
 */
const filters = () => [
  { value: 'open', label: lang('Running', 'Inayoendelea') },
  { value: 'in_arrears,defaulted', label: lang('Late', 'Iliyochelewa') },
  { value: 'completed,settled', label: lang('Paid off', 'Iliyolipwa') },
  { value: 'returned,cancelled', label: lang('Called off', 'Iliyositishwa') },
  { value: 'all', label: lang('All', 'Yote') },
];

/**
 * "open" is not a status but a question put to isOpen, so it has to be answered before the value
 * is treated as a list of statuses.
 */
function passesFilter(contract: ServedContract, filter: string): boolean {
  if (filter === 'open') return isOpen(contract);
  // Whole names are compared, not parts of them: "in_arrears,defaulted" becomes two entries, so a
  // contract with status "defaulted" passes and one with "completed" does not.
  return filter === 'all' || filter.split(',').includes(contract.status);
}

/**
 * The identifiers of all items are added to the six contract fields, so a contract for two items
 * gives eight entries and can be found by either item's identifier.
 */
function searchText(contract: ServedContract) {
  const { contractNumber, customerName, customerPhone, title, guarantorName, accountingInvoiceNumber } = contract;
  const identifiers = contract.items.map((item) => item.identifier);
  return [contractNumber, customerName, customerPhone, title, guarantorName, accountingInvoiceNumber, ...identifiers];
}

function columns(): Column<ServedContract>[] {
  const currency = (contract: ServedContract) => contract.currency;
  return [
    textColumn(lang('Contract', 'Mkataba'), (row) => row.contractNumber, {
      strong: true,
      nowrap: true,
      detail: (row) => formatCalendarDate(row.agreementDate),
    }),
    textColumn(lang('Buyer', 'Mnunuzi'), (row) => row.customerName, {
      // Spaces are taken out for display only, so "12 345 678" reads "12345678"; searchText still
      // hands over the number as stored.
      detail: (row) => row.customerPhone?.replaceAll(' ', ''),
    }),
    textColumn(lang('What was sold', 'Kilichouzwa'), (row) => row.title, {
      detail: (row) => categories.label(row.category),
    }),
    amountColumn(lang('Contract price', 'Bei ya mkataba'), (row) => row.contractPrice, { currency }),
    amountColumn(lang('Paid', 'Kilicholipwa'), (row) => row.position?.totalPaid, {
      currency,
      // A contract without a position shows "0%" here, while its paid amount stays undefined.
      detail: (row) => `${row.position?.progressPercent ?? 0}%`,
    }),
    amountColumn(WORDS.balance(), (row) => row.position?.balance, {
      currency,
      // Boolean turns zero or missing arrears into a plain false, so the result is either false or
      // "danger" and never a number.
      tone: (row) => Boolean(row.position?.arrearsAmount) && 'danger',
      // The late part is written under the whole balance: with 5000 in arrears out of a balance of
      // 20000, the cell shows 20000 and the detail names the 5000.
      detail: (row) =>
        row.position?.arrearsAmount &&
        `${lang('late', 'imechelewa')} ${formatMoney(row.position.arrearsAmount, row.currency)}`,
    }),
    dateColumn(lang('Next due', 'Rejesho lijalo'), (row) => row.position?.nextDueDate, {
      // The amount depends on the date, so a contract with no next due date shows no next amount
      // either.
      detail: (row) => row.position?.nextDueDate && formatMoney(row.position.nextDueAmount, row.currency),
    }),
    badgeColumn(WORDS.status(), (row) => statuses.look(row.status), {
      // Only a day count other than zero gives a text. Swahili puts the number after the noun, so
      // three days read "siku 3 za kuchelewa", which is why each language has its own template.
      detail: ({ position }) =>
        position?.daysPastDue &&
        lang(`${counted(position.daysPastDue, 'day')} late`, `siku ${position.daysPastDue} za kuchelewa`),
    }),
  ];
}

/**
 * The row's warning colour follows the days past due, while the red balance follows the arrears
 * amount, so the two are decided separately. Receive is offered only while isOpen holds; for other
 * contracts its place in the action list is false.
 */
export function ContractList() {
  return (
    <RecordList
      label={lang('Contracts', 'Mikataba')}
      source={contracts}
      rowKey={(contract) => contract.contractId}
      columns={columns()}
      searchId="csSearch"
      search={lang('Search buyer, phone, contract, IMEI, plot…', 'Tafuta mnunuzi, simu, mkataba, IMEI, kiwanja…')}
      searchText={searchText}
      filters={[{ label: WORDS.status(), options: filters(), chosen: chosenFilter, tabs: true, matches: passesFilter }]}
      rowKind={({ position }) => Boolean(position?.daysPastDue) && 'warning'}
      onRowClick={openContract}
      rowActions={(contract) => [
        isOpen(contract) && {
          label: lang('Receive', 'Pokea'),
          // Position fields override contract fields of the same name, and a missing position adds
          // nothing.
          run: () => void receivePayment({ ...contract, ...contract.position }),
        },
        { label: WORDS.open(), run: () => void openContract(contract) },
      ]}
      empty={lang('No contracts yet.', 'Bado hakuna mkataba.')}
      noMatch={lang('No contracts match.', 'Hakuna mkataba unaolingana.')}
    />
  );
}
