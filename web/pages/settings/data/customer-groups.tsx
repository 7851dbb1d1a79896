/*
 * Lists the customer groups and lets a member add or delete one. The table takes its rows from the
 * contactGroups source, which is imported and not owned here. Adding opens a small dialog with a
 * single name field, and deleting sends a confirmed request for the clicked row; both report their
 * outcome through the success and failure texts they are given.
 */
import type { ContactGroup } from '#contract/crm/contact.ts';
import { lang } from '#core/language.ts';
import { companyData } from '#core/session/company-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { contactGroups } from '#widgets/contact-directory/contact-groups.ts';

/**
 * The name is the only thing asked for, and the field itself carries the message for a missing
 * one.
 */
function addGroup() {
  return openFormDialog({
    id: 'cg-modal',
    size: 'small',
    title: lang('Add Customer Group', 'Ongeza Kundi la Wateja'),
    initial: { name: '' },
    // Spaces around the name are cut here, at the point of sending; the form value stays as typed.
    submit: ({ name }) => companyData.call('POST /crm/contact-groups', { body: { groupName: name.trim() } }),
    submitLabel: lang('Add Group', 'Ongeza Kundi'),
    // Takes the name from the form values and trims it again, so " Retail " is reported as
    // "Retail", just as it was sent.
    success: (_group, { name }) => lang(`Group "${name.trim()}" created.`, `Kundi "${name.trim()}" limeundwa.`),
    failure: lang('Failed to create group.', 'Imeshindwa kuunda kundi.'),
    body: ({ fields }) => (
      <TextField
        id="cg-name"
        field={fields.name}
        label={lang('Group name', 'Jina la kundi')}
        required={lang('Group name is required.', 'Jina la kundi linahitajika.')}
      />
    ),
  });
}

/**
 * The request is wrapped in a function so that it starts only when runRequest calls it, after the
 * question has been put.
 */
function deleteCustomerGroup(group: ContactGroup) {
  return runRequest({
    confirm: lang('Delete this customer group?', 'Futa kundi hili la wateja?'),
    // The group supplies the groupId that the path needs, so the row is passed as it is.
    request: () => companyData.call('DELETE /crm/contact-groups/:groupId', { params: group }),
    success: lang('Group deleted.', 'Kundi limefutwa.'),
    failure: lang('Failed to delete group.', 'Imeshindwa kufuta kundi.'),
  });
}

/**
 * A group with a missing or empty name is shown by its id, so its row can still be told apart. A
 * missing member count reads as 0. Every row offers deletion, whatever its number of members.
 */
export function View() {
  return (
    <Screen
      narrow
      title={lang('Customer Groups', 'Makundi ya Wateja')}
      mainAction={{ label: lang('Add Group', 'Ongeza Kundi'), run: () => void addGroup() }}
    >
      <RecordList<ContactGroup>
        source={contactGroups}
        rowKey={(group) => group.groupId}
        empty={lang(
          'No customer groups yet. Click "+ Add Group" to create one.',
          'Bado hakuna makundi ya wateja. Bofya "+ Ongeza Kundi" kuunda.',
        )}
        columns={[
          textColumn(lang('Group', 'Kundi'), (group) => group.groupName || group.groupId, { strong: true }),
          numberColumn(lang('Members', 'Wanachama'), (group) => group.memberCount ?? 0),
          textColumn(lang('Pricing', 'Bei'), () => lang('Standard', 'Kawaida'), { tone: () => 'neutral' }),
        ]}
        rowActions={(group) => [{ label: WORDS.delete(), danger: true, run: () => deleteCustomerGroup(group) }]}
      />
    </Screen>
  );
}
