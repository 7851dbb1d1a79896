/*
 * Draws the phone book screen: search, filters, the paged list and a bar for acting on the
 * selected contacts. The filters and pages live in the shared listing signal. Controls change them
 * through relist, and the list is drawn from contactPage. The selection is a second shared signal,
 * which the rows fill and the bar reads and clears. Composing hands the selected ids and their
 * names to the message draft.
 */
import { useSignal } from '@preact/signals';
import { Download, Send, Upload, Users } from 'lucide-preact';
import { useEffect } from 'preact/hooks';
import { today } from '#contract/calendar-day.ts';
import { type BulkContact, type ContactAction, PAGE_ALL } from '#contract/solvane/bulk.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { Button } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { FilterSelect } from '#ui/screen/filter-select.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { SearchBox } from '#ui/screen/search-box.tsx';
import { Pager } from '#ui/table/pager.tsx';
import { isPhoneLayout } from '#ui/theme/phone-layout.ts';
import { bulkData, download, groupOptions } from '../bulk-data.ts';
import { draft } from '../compose/draft.ts';
import { BULK_ACTIONS, openCompose, openGoogle } from '../page-actions.ts';
import { BULK_WORDS, contactName } from '../words.ts';
import { contactDialogs, ContactRows } from './contact-rows.tsx';
import { actOnContacts, contactPage, listing, relist, selected } from './phonebook-state.ts';

/**
 * A new Set is assigned, because a signal tells its readers of a new value and not of changes
 * inside the old one.
 */
const clear = () => void (selected.value = new Set());

function BulkBar({ shown }: { shown: readonly BulkContact[] }) {
  // A copy taken at this render. It keeps its ids when the selection is cleared, which compose
  // relies on.
  const ids = [...selected.value];
  // An empty groupId means that the list is not narrowed to one group. The action that removes
  // contacts from a group is then not offered, as there is no group to name.
  const { groupId } = listing.value;
  if (ids.length === 0) return null;
  // Shown for delete alone. The other actions run without asking.
  const question = {
    title: WORDS.delete(),
    okText: WORDS.delete(),
    danger: true,
    message: lang(
      `Move ${counted(ids.length, 'selected contact')} to Trash? You can restore them for 30 days.`,
      `Hamishia anwani ${ids.length} ulizochagua Tupioni? Unaweza kuzirejesha ndani ya siku 30.`,
    ),
  };
  // Returns a function, so that nothing runs while the bar is being drawn. The selection is
  // cleared only after the request went through. If it fails or the question is declined, the same
  // contacts stay selected for another try.
  const act = (action: ContactAction, groupIds?: string[]) => async () =>
    (await runRequest({
      confirm: action === 'delete' ? question : undefined,
      request: () => actOnContacts(action, ids, groupIds),
      // The answer itself is the message to show.
      success: (told) => told,
    })) && clear();

  function compose() {
    // Names are known only for contacts on the shown page. They must be collected before clear,
    // because the filter reads the live selection.
    const names = shown
      .filter(({ id }) => selected.value.has(id))
      .map((contact) => [contact.id, contactName(contact)] as const);
    clear();
    // Recipients chosen by group, by typed number or as all contacts are reset, so that the
    // message goes to the selection alone. Names already in the draft are kept and the new ones
    // laid over them, so an id from elsewhere can still show its name.
    return openCompose({
      allContacts: false,
      groupIds: [],
      phones: '',
      contactIds: ids,
      contactNames: { ...draft.value.contactNames, ...Object.fromEntries(names) },
    });
  }

  return (
    <Row class="phonebook-bar">
      <strong>{`${ids.length} ${lang('selected', 'zimechaguliwa')}`}</strong>
      <ActionButtons
        inline={isPhoneLayout.value ? 1 : Infinity}
        actions={[
          { label: BULK_WORDS.compose(), icon: Send, run: compose },
          { label: BULK_WORDS.addToGroups(), run: async () => (await contactDialogs()).addToGroups(ids, clear) },
          groupId !== '' && {
            label: lang('Remove from group', 'Toa kwenye kundi'),
            run: act('remove_from_group', [groupId]),
          },
          { label: lang('Opt out', 'Zuia'), run: act('opt_out') },
          { label: lang('Opt in', 'Rudisha'), run: act('opt_in') },
          { label: WORDS.delete(), danger: true, run: act('delete') },
        ]}
      />
      <Button variant="link" onClick={clear}>
        {lang('Clear', 'Ondoa')}
      </Button>
    </Row>
  );
}

/**
 * The defaults cover a page that brings no contacts or total, which is then drawn as empty.
 */
function Phonebook({ contacts = [], total = 0 }: { contacts?: BulkContact[]; total?: number }) {
  const { limit, offset, q, groupId, status } = listing.value;
  // Deleting the last page's contacts must not leave an empty page.
  useEffect(() => {
    // The check on offset matters: an empty first page is a plain result, such as a search without
    // a match, and asking again would bring the same one and start over.
    if (contacts.length === 0 && offset > 0) relist({});
  }, [contacts]);
  // Any filter in force means that contacts may exist but do not match. The advice to add or
  // import fits only when no filter is set.
  const empty =
    q || groupId || status
      ? lang('No match.', 'Hakuna anayelingana.')
      : lang('No contacts yet. Add one, or import a list.', 'Bado hakuna anwani. Ongeza moja, au pakia orodha.');
  // The pager counts pages from 1 and the listing counts rows from 0. With limit 50, offset 100 is
  // page 3, and choosing page 3 gives (3 - 1) * 50 = 100 again. The pager's size 0 stands for the
  // whole list and is turned into PAGE_ALL and back.
  return (
    <>
      <Card flush>
        {contacts.length > 0 ? <ContactRows contacts={contacts} /> : <EmptyState icon={Users}>{empty}</EmptyState>}
        <Pager
          total={total}
          page={offset / limit + 1}
          pageSize={limit === PAGE_ALL ? 0 : limit}
          onPage={(page) => relist({ offset: (page - 1) * limit })}
          onPageSize={(size) => relist({ limit: size || PAGE_ALL })}
        />
      </Card>
      <BulkBar shown={contacts} />
    </>
  );
}

export function View() {
  const { q, groupId, status } = listing.value;
  // Holds the text while it is being typed, apart from the q in listing, which changes only when a
  // search is made. It starts from q, so a search still in force is shown when the screen is
  // opened again.
  const typed = useSignal(q);
  const { import: upload, 'add-contact': add } = BULK_ACTIONS;
  useFresh(contactPage);
  // The empty value stands for no filter, here as in the group choice below.
  const statuses = [
    { value: '', label: BULK_WORDS.allContacts() },
    { value: 'active', label: lang('Active', 'Hai') },
    { value: 'opted_out', label: BULK_WORDS.optedOut() },
  ];
  return (
    <Screen
      title={BULK_WORDS.contacts()}
      mainAction={{ label: add.label(), run: add.run }}
      moreActions={[
        { label: upload.label(), icon: Upload, run: upload.run },
        { label: lang('Google contacts', 'Anwani za Google'), run: openGoogle },
        {
          label: 'CSV',
          icon: Download,
          // The call passes no search or filter, and the file is named after the day of the
          // export.
          run: () =>
            download(bulkData.call('GET /solvane/bulk/contacts/export', { as: 'file' }), `contacts-${today()}.csv`),
        },
      ]}
    >
      <Row>
        <SearchBox
          value={typed.value}
          onInput={(text) => (typed.value = text)}
          onSearch={(text) => relist({ q: text })}
        />
        <FilterSelect
          label={BULK_WORDS.groups()}
          value={groupId}
          onChange={(id) => relist({ groupId: id })}
          options={[{ value: '', label: lang('All groups', 'Makundi yote') }, ...groupOptions()]}
        />
        <FilterSelect
          label={WORDS.status()}
          value={status}
          onChange={(chosen) => relist({ status: chosen })}
          options={statuses}
        />
      </Row>
      <Loaded resource={contactPage}>{(page) => <Phonebook {...page} />}</Loaded>
    </Screen>
  );
}
