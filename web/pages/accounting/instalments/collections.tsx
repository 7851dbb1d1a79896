/*
 * Shows whom to chase for money, in two tables: contracts that are overdue and contracts due
 * today. Both lists come from the `dashboard` resource and are drawn by the same Panel, which gets
 * the columns for what is owed from its caller because only the overdue table measures lateness.
 * From a row the user can open the contract, ring the buyer, send an SMS or take a payment. A
 * payment also draws on `contracts`, a second resource, for figures the row lacks.
 */
import { Phone } from 'lucide-preact';
import type { CollectionRow } from '#contract/accounting/instalment-sale.ts';
import { lang } from '#core/language.ts';
import { Button, LinkButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { amountColumn, type Column, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { Table } from '#ui/table/table.tsx';
import { remindBuyer } from './contract/contract-actions.tsx';
import { openContract } from './contract/contract-detail.tsx';
import { receivePayment } from './contract/payment-dialog.tsx';
import { contracts, dashboard } from './instalment-requests.ts';

/**
 * Given to the amount columns so that each row is formatted in its own currency, not one fixed for
 * the table.
 */
const currency = (row: CollectionRow) => row.currency;

/** The contract's own position also knows the late fees and what is left of the deposit. */
function receive(row: CollectionRow): void {
  // The contract may not be found, for instance while `contracts` has no data yet; spreading the
  // undefined position then adds nothing and the dialog gets the row alone. The position is spread
  // last, so it wins where both have a field: a row balance of 300 and a position balance of 250
  // open the dialog with 250.
  const contract = contracts.data?.find(({ contractId }) => contractId === row.contractId);
  void receivePayment({ ...row, ...contract?.position });
}

/**
 * Without a phone number the `&&` yields the empty value itself, so the cell holds no link. The
 * pattern drops everything but digits and plus signs, so "+12 34-56" is dialled as "+123456".
 */
function callLink({ customerPhone }: CollectionRow) {
  return (
    customerPhone && (
      <LinkButton href={`tel:${customerPhone.replaceAll(/[^\d+]/g, '')}`} icon={Phone} size="small">
        {lang('Call', 'Piga')}
      </LinkButton>
    )
  );
}

/**
 * The title serves twice: plain as the table's label, and with the row count in the card heading,
 * so three overdue rows read "Overdue (3)". The `owed` columns are spliced in between the contract
 * and its balance. Rows are keyed by contract id, so a contract may stand only once in each list.
 */
function Panel({ title, rows, owed }: { title: string; rows: CollectionRow[]; owed: Column<CollectionRow>[] }) {
  return (
    <Card title={`${title} (${rows.length})`} flush>
      <Table<CollectionRow>
        cards
        label={title}
        rows={rows}
        rowKey={(row) => row.contractId}
        columns={[
          textColumn(lang('Buyer', 'Mnunuzi'), (row) => row.customerName, {
            strong: true,
            detail: (row) => row.customerPhone,
          }),
          {
            header: lang('Contract', 'Mkataba'),
            // A collection row is enough to open the dialog: the id fetches the contract, and the
            // number and title fill the heading until it arrives.
            cell: (row) => (
              <Button variant="link" onClick={() => void openContract(row)}>
                {row.contractNumber}
              </Button>
            ),
            detail: (row) => row.title,
          },
          ...owed,
          amountColumn(WORDS.balance(), (row) => row.balance, { currency }),
          textColumn(lang('Guarantor', 'Mdhamini'), (row) => row.guarantorName, {
            detail: (row) => row.guarantorPhone,
          }),
          { header: '', cell: callLink, align: 'end' },
        ]}
        rowActions={(row) => [
          { label: 'SMS', run: () => remindBuyer(row.contractId) },
          { label: lang('Receive', 'Pokea'), run: () => receive(row) },
        ]}
        empty={<EmptyState compact>{lang('Nothing here.', 'Hakuna kitu.')}</EmptyState>}
      />
    </Card>
  );
}

/**
 * The `= []` defaults let both panels draw as empty tables when the dashboard has no such list.
 * The notice shows when `remindersOn` is missing as well as when it is empty.
 */
export function Collections() {
  return (
    <Loaded resource={dashboard}>
      {({ remindersOn, overdue = [], dueToday = [] }) => (
        <>
          {!remindersOn?.length && (
            <Notice>
              {lang(
                'Automatic SMS reminders are off. Switch them on in Settings — or send one now with the SMS button.',
                'Vikumbusho vya SMS vimezimwa. Viwashe kwenye Mipangilio — au tuma sasa kwa kitufe cha SMS.',
              )}
            </Notice>
          )}
          <Panel
            title={lang('Overdue', 'Yaliyochelewa')}
            rows={overdue}
            owed={[
              amountColumn(lang('Late amount', 'Kilichochelewa'), (row) => row.arrearsAmount, {
                currency,
                // The tone is constant because being in this list already means the amount is
                // late.
                tone: () => 'danger',
              }),
              numberColumn(lang('Days late', 'Siku'), (row) => row.daysPastDue),
            ]}
          />
          <Panel
            title={lang('Due today', 'Yanayotakiwa leo')}
            rows={dueToday}
            owed={[amountColumn(lang('Due', 'Kinachotakiwa'), (row) => row.nextDueAmount, { currency })]}
          />
        </>
      )}
    </Loaded>
  );
}
