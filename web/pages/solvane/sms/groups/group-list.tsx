/*
 * Shows the contact groups as cards and lets the user create, edit, delete, fill and write to
 * them. The screen loads the groups once for all cards, and each card passes its group to the
 * forms and actions. Writes go through the bulk data client, except for adding people, which uses
 * the phonebook's chunked bulk action. Viewing a group's contacts works by setting the phonebook's
 * filter and then switching section.
 */
import { Send } from 'lucide-preact';
import { formatPhone } from '#contract/phone-number.ts';
import { type BulkGroup, GROUP_NAME_LENGTH } from '#contract/solvane/bulk.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { mapResult } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Grid, Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { bulkData, groupsData, signed } from '../bulk-data.ts';
import { actOnContacts, relist } from '../contacts/phonebook-state.ts';
import { openCompose } from '../page-actions.ts';
import { BULK_WORDS, contactName, contactsCount, refusals } from '../words.ts';

const addPeopleWord = () => lang('Add people', 'Ongeza watu');

/**
 * Turns a group, or none, into form values. The form uses it for its starting values and hands it
 * to editedRecord too, so both see a missing description as an empty string.
 */
const valuesOf = (group?: BulkGroup) => ({ name: group?.name ?? '', description: group?.description ?? '' });

/**
 * Reloads the groups and keeps just the list, which is the shape handed to editedRecord; a failed
 * reload stays a failed result.
 */
const readGroups = async () => mapResult(await groupsData.reload({ quietly: true }), ({ groups }) => groups);

/**
 * With a group the form edits it, and without one it creates a new group. The same argument
 * decides the title, the starting values and the request.
 */
function groupForm(group?: BulkGroup): void {
  void openFormDialog({
    title: group ? WORDS.edit() : BULK_WORDS.newGroup(),
    size: 'small',
    initial: valuesOf(group),
    record: editedRecord(readGroups, 'id', group, valuesOf),
    submit({ name, description }) {
      // Trimming happens on sending, so spaces around the name are not stored, though the field
      // itself still shows them.
      const body = signed({ name: name.trim(), description: description.trim() });
      return group
        ? bulkData.call('PATCH /solvane/bulk/groups/:id', { params: { id: group.id }, body })
        : bulkData.call('POST /solvane/bulk/groups', { body });
    },
    success: BULK_WORDS.saved(),
    failure: refusals(),
    body: ({ fields }) => (
      <>
        <TextField field={fields.name} label={WORDS.name()} maxLength={GROUP_NAME_LENGTH} required />
        <TextField field={fields.description} label={WORDS.notes()} />
      </>
    ),
  });
}

/**
 * Opens a picker that searches the whole phonebook, then adds the chosen contacts to this one
 * group.
 */
function addPeople({ id, name }: BulkGroup): void {
  // Current members are removed after the server has answered, so the limit of 50 counts them too:
  // 50 matches with 12 members among them leave 38 to pick from. A contact without a list of
  // groups is kept.
  const search = async (q: string) =>
    mapResult(
      await bulkData.rows('GET /solvane/bulk/contacts', 'contacts?', { query: { limit: 50, offset: 0, q } }),
      (found) =>
        found
          .filter(({ groupIds }) => !groupIds?.includes(id))
          .map((contact) => ({ value: contact.id, label: contactName(contact), sub: formatPhone(contact.phone) })),
    );
  void openFormDialog({
    title: dotted(addPeopleWord(), name),
    columns: 1,
    initial: { ids: Array<string>() },
    // The picked ids may exceed what one request can carry; actOnContacts splits them and returns
    // one text with the total.
    submit: ({ ids }) => actOnContacts('add_to_group', ids, [id]),
    // The result's data is already the finished message, so it is shown as it is.
    success: (told) => told,
    body: ({ fields }) => (
      <MultiPickerField field={fields.ids} label={BULK_WORDS.contacts()} search={search} ofPeople required />
    ),
  });
}

function GroupCard({ group }: { group: BulkGroup }) {
  const { id, name, description, contactCount, activeCount } = group;
  // The request is passed as a function so that it can wait for the confirmation.
  const remove = () =>
    runRequest({
      confirm: {
        title: WORDS.delete(),
        okText: WORDS.delete(),
        danger: true,
        message: lang(
          'Delete this group? Its contacts stay in your phonebook.',
          'Futa kundi hili? Anwani zake zitabaki kwenye orodha yako.',
        ),
      },
      request: () => bulkData.call('DELETE /solvane/bulk/groups/:id', { params: { id } }),
      success: BULK_WORDS.deleted(),
    });
  function showContacts() {
    // The search text and status are cleared along with setting the group, since filters left from
    // an earlier visit would hide some of its contacts. Passing a group also empties the
    // phonebook's selection.
    relist({ groupId: id, q: '', status: '' });
    showSection('contacts');
  }
  // Two of these are shown inline, so the order decides which ones are quickest to reach. Writing
  // is disabled when the group has no active contact, even if it has contacts who opted out.
  const actions = [
    {
      label: BULK_WORDS.compose(),
      icon: Send,
      disabled: activeCount === 0,
      // The whole audience is given, including the empty parts, so that contacts or phones from an
      // earlier draft do not remain beside this group.
      run: () => openCompose({ allContacts: false, groupIds: [id], contactIds: [], phones: '' }),
    },
    { label: `+ ${addPeopleWord()}`, run: () => addPeople(group) },
    { label: BULK_WORDS.contacts(), run: showContacts },
    { label: WORDS.edit(), run: () => groupForm(group) },
    { label: WORDS.delete(), danger: true, run: remove },
  ];
  // The difference of the two counts: 40 contacts with 37 active read as 3 opted out. Equal counts
  // give false in place of a text.
  const optedOut = contactCount !== activeCount && `${contactCount - activeCount} ${lang('opted out', 'wamejitoa')}`;
  return (
    <Card title={name} description={dotted(contactsCount(contactCount), optedOut, description)}>
      <Row>
        <ActionButtons actions={actions} inline={2} />
      </Row>
    </Card>
  );
}

/**
 * The card for all contacts comes first and is shown even when there are no groups; the
 * explanation of groups then follows it.
 */
export function View() {
  useFresh(groupsData);
  return (
    <Screen title={BULK_WORDS.groups()} mainAction={{ label: BULK_WORDS.newGroup(), run: () => groupForm() }}>
      <Loaded resource={groupsData}>
        {({ groups, activeContacts, ungrouped }) => (
          <Grid columns={3}>
            <Card
              title={BULK_WORDS.allContacts()}
              description={lang(
                `${formatNumber(activeContacts)} active · ${formatNumber(ungrouped)} in no group`,
                `Hai ${formatNumber(activeContacts)} · bila kundi ${formatNumber(ungrouped)}`,
              )}
            >
              <Row>
                <ActionButtons
                  actions={[
                    {
                      label: BULK_WORDS.compose(),
                      icon: Send,
                      // The group ids are emptied here for the same reason as on a group's card: a
                      // group left in the draft would otherwise stay in the audience.
                      run: () => openCompose({ allContacts: true, groupIds: [], contactIds: [], phones: '' }),
                    },
                  ]}
                />
              </Row>
            </Card>
            {groups.map((group) => (
              <GroupCard key={group.id} group={group} />
            ))}
            {groups.length === 0 && (
              <Card title={BULK_WORDS.noGroups()}>
                {lang(
                  'Groups let you text part of your contacts — e.g. Wholesale customers, Members, Staff.',
                  'Kundi hukusaidia kutuma kwa sehemu ya anwani tu — mf. Wateja wa jumla, Wanachama, Wafanyakazi.',
                )}
              </Card>
            )}
          </Grid>
        )}
      </Loaded>
    </Screen>
  );
}
