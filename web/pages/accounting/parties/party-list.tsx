/*
 * Builds the list that customers and suppliers share: search, status filter, contact columns and
 * the bulk SMS action. The caller adds its own leading columns and the remaining `RecordList`
 * props, which are spread last and so replace any of the same name set here.
 */
import { MessageSquare } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { badgeColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { statusFilter } from '#ui/table/list-filters.ts';
import { RecordList, type RecordListProps } from '#ui/table/record-list.tsx';
import { type Party, partyBadge, partyStatuses } from './party-details.ts';

interface PartyListProps<Row> extends RecordListProps<Row> {
  /** The start of the element ids, as `vendor` in `vendorStatusFilter`. */
  prefix: string;
  messageGroup: string;
  bulkSmsHint: string;
}

/** The customers or the suppliers. `columns` are those before the contacts and the status. */
export function PartyList<Row extends Party>({
  prefix,
  messageGroup,
  bulkSmsHint,
  columns,
  ...list
}: PartyListProps<Row>) {
  // `listed` is whatever rows `RecordList` hands to `moreActions`. The SMS dialog's module is
  // imported when the action runs; if `forDialog` yields nothing, no dialog opens.
  const bulkSms = (listed: readonly Row[]) => ({
    label: lang('Bulk SMS', 'SMS kwa Wingi'),
    icon: MessageSquare,
    hint: bulkSmsHint,
    disabled: listed.length === 0,
    run: async () => (await forDialog(import('./bulk-sms.tsx')))?.openBulkSms(listed, messageGroup),
  });

  return (
    <RecordList<Row>
      searchId={`${prefix}SearchFilter`}
      searchText={(party) => [party.displayName, party.companyName, party.contactPerson, party.email, party.phone]}
      filters={[
        {
          ...statusFilter(partyStatuses()),
          id: `${prefix}StatusFilter`,
          // A party without a status is filtered as active, matching its badge, and lower case
          // matches the option values.
          value: (party) => (party.status ?? 'active').toLowerCase(),
        },
      ]}
      moreActions={(listed) => [bulkSms(listed)]}
      columns={[
        ...columns,
        textColumn(WORDS.email(), (party) => party.email),
        phoneColumn((party) => party.phone),
        badgeColumn<Row>(WORDS.status(), partyBadge),
      ]}
      {...list}
    />
  );
}
