/*
 * Shows leads and contacts in one searchable list, with a filter by kind, actions for each row and
 * a bulk move to the trash. The screen keeps the two underlying lists fresh, while the rows, the
 * title's figure and the tab counts are read from people, which holds both kinds. What a click
 * does is left to people-actions and the openers. The chosen kind lives in the shared kindFilter,
 * which the bulk import reads too.
 */
import { Upload } from 'lucide-preact';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { WORDS } from '#ui/common-words.ts';
import { dataOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { leadStages } from '#widgets/lead-stages.ts';
import { CRM_WORDS } from '../crm-words.ts';
import { openBulkImportModal, openCrmSmsCompose, openNewLeadModal, viewLead } from '../openers.ts';
import { contacts, kindFilter, leads, people, personKinds, type PersonRow, personTexts } from '../records.ts';
import { sendMenu } from '../sending/send-menu.ts';
import { crmDeleteOne, crmOpenInAddressBook, openCrm360, sendCrmPersonMessage, trashPeople } from './people-actions.ts';

const leadCount = (rows: readonly PersonRow[]) => rows.filter(({ kind }) => kind === 'lead').length;

/**
 * Whatever is not a lead is counted as a contact, so 5 ticked rows with 2 leads among them give a
 * part for 2 leads and one for 3 contacts, joined by a plus. A kind with none leaves the number 0
 * in the list, which the filter drops so that no lone plus appears.
 */
function tickedText(rows: PersonRow[]): string {
  const ofLeads = leadCount(rows);
  const ofContacts = rows.length - ofLeads;
  const parts = [
    ofLeads && lang(counted(ofLeads, 'lead'), `watarajiwa ${ofLeads}`),
    ofContacts && lang(counted(ofContacts, 'contact'), `anwani ${ofContacts}`),
  ];
  return parts.filter(Boolean).join(' + ') + lang(' selected', ' zimechaguliwa');
}

/**
 * The second action depends on the kind: a lead opens its details, a contact is searched for in
 * the address book. Without a phone number the SMS entry turns into false instead of an action.
 */
function rowActions({ kind, id, record: { fullName, phoneNumber } }: PersonRow) {
  return [
    { label: WORDS.open(), run: () => openCrm360(kind, id) },
    kind === 'lead'
      ? { label: lang('Lead details', 'Taarifa za mtarajiwa'), run: () => viewLead(id) }
      : {
          label: lang('Show in Address Book', 'Onyesha kwenye Kitabu cha Anwani'),
          // The phone number is preferred as the search text; the name is used only when there is
          // no number.
          run: () => crmOpenInAddressBook(phoneNumber || fullName || ''),
        },
    { label: CRM_WORDS.sendEmail(), run: () => sendCrmPersonMessage(kind, id) },
    Boolean(phoneNumber) && { label: CRM_WORDS.sendSms(), run: () => openCrmSmsCompose(phoneNumber) },
    { label: CRM_WORDS.toTrash(), danger: true, run: () => crmDeleteOne(kind, id, fullName) },
  ];
}

const searchText = ({ record }: PersonRow) => personTexts(record);

/**
 * Both loads start at once, and the promise resolves when the slower one is done.
 */
export const load = () => Promise.all([leads.load(), contacts.load()]);

/**
 * The bulk action unticks the rows only when trashPeople answers true, so after a false the
 * selection is still there to try again.
 */
export function View() {
  useFresh(leads, 1000);
  useFresh(contacts, 1000);
  // While the rows are unknown the lead count falls back to 0, but that 0 is not shown: the tabs
  // drop their figures and the title stands alone. A loaded but empty list does show 0 on the
  // tabs, though still no figure in the title.
  const rows = dataOf(people);
  const ofLeads = leadCount(rows ?? []);
  /** No figure stands while it is unknown. */
  const counting = (label: string, count: number) => (rows ? `${label} ${count}` : label);
  const title = lang('All Contacts', 'Anwani Zote');
  const failed = lang('Failed to load contacts', 'Imeshindwa kupakia anwani');
  return (
    <Screen
      id="tab-contacts"
      title={rows?.length ? `${title} (${rows.length})` : title}
      mainAction={{ label: WORDS.add(), run: () => openNewLeadModal() }}
      moreActions={[
        sendMenu(),
        {
          label: lang('Bulk Import', 'Leta kwa Wingi'),
          icon: Upload,
          // The kind is read at the moment of the click, so the import opens with the tab that is
          // chosen then.
          run: () => openBulkImportModal(kindFilter.value),
        },
      ]}
    >
      <RecordList<PersonRow>
        source={people}
        rowKey={(row) => row.key}
        searchText={searchText}
        failed={failed}
        unreachable={failed}
        empty={lang('No leads or contacts yet.', 'Bado hakuna watarajiwa wala anwani.')}
        filters={[
          {
            id: 'crm-type-filter',
            label: WORDS.type(),
            tabs: true,
            all: lang('All', 'Wote'),
            chosen: kindFilter,
            // Must yield the same values as the options below, 'lead' and 'contact'.
            value: (row) => row.kind,
            options: [
              { value: 'lead', label: counting(lang('Leads', 'Watarajiwa'), ofLeads) },
              { value: 'contact', label: counting(lang('Contacts', 'Anwani'), (rows?.length ?? 0) - ofLeads) },
            ],
          },
        ]}
        columns={[
          textColumn(WORDS.name(), ({ record }) => record.fullName, {
            strong: true,
            detail: ({ record }) => record.companyName,
          }),
          phoneColumn(({ record }) => record.phoneNumber, { phone: 'double' }),
          textColumn(WORDS.email(), ({ record }) => record.emailAddress, { phone: 'hidden' }),
          textColumn(CRM_WORDS.stage(), ({ kind, record }) => (kind === 'lead' ? leadStages.label(record.status) : '')),
          badgeColumn(WORDS.type(), ({ kind }) => personKinds.look(kind)),
        ]}
        onRowClick={({ kind, id }) => openCrm360(kind, id)}
        rowActions={rowActions}
        selectAllLabel={lang('Select all', 'Chagua zote')}
        bulkLabel={tickedText}
        bulkActions={(ticked, untick) => [
          { label: CRM_WORDS.toTrash(), danger: true, run: async () => (await trashPeople(ticked)) && untick() },
        ]}
      />
    </Screen>
  );
}
