/*
 * Shows one contact group with its members and the actions on both. GroupDetail loads the members
 * for the given group id, draws them in a table and passes row actions on to removeMember and
 * trashMember. The group itself comes from the caller, so the title, count and rules change when
 * the caller hands in a newer one. groupActions is also used by the rows of the group list, which
 * keeps the two menus alike.
 */
import { Download, Funnel, Mail, Send, UserPlus } from 'lucide-preact';
import type { ContactGroup } from '#contract/crm/contact.ts';
import { hasRules } from '#contract/crm/group-rules.ts';
import type { ListedContact } from '#contract/crm/people-requests.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { mapResult } from '#core/requests/request.ts';
import { useFollow, useResource } from '#core/requests/resource.ts';
import { crmData } from '#features/crm-data.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { phoneColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { openCrmEmailCompose, openCrmSmsCampaign, openSmartGroupBuilder } from '../openers.ts';
import { personTexts, readContact } from '../records.ts';
import { removeMember, trashMember } from './group-actions.ts';
import { exportMembers } from './group-export.ts';

/**
 * Needs no state of its own, so it can be called for a row as well as for the open group. SMS
 * takes a list of ids because a campaign can address several groups, while the email opener gets
 * the id and name of this one.
 */
export function groupActions(group: ContactGroup) {
  const { groupId, groupName } = group;
  return [
    { label: CRM_WORDS.sendSms(), icon: Send, run: () => openCrmSmsCampaign([groupId]) },
    { label: CRM_WORDS.sendEmail(), icon: Mail, run: () => openCrmEmailCompose({ groupId, groupName }) },
    {
      label: hasRules(group.filters) ? lang('Edit rules', 'Hariri masharti') : lang('Set rules', 'Weka masharti'),
      icon: Funnel,
      // Wraps the whole group in an object, so the builder receives its id and its present rules
      // and not just the filters.
      run: () => openSmartGroupBuilder({ group }),
    },
  ];
}

/**
 * Only leads the user to the address book; the adding happens there. The toast comes with the
 * change of section because the user has just left the group and needs the next step.
 */
function pickFromAddressBook(): void {
  showSection('new-contacts');
  toast(lang('Tick people, then add them to the group', 'Chagua watu, kisha uwaweke kwenye kundi'), 'info');
}

/**
 * Runs each row through readContact, so members have the same shape as other listed contacts and
 * can share personTexts and the row actions. mapResult applies this to the rows inside the result.
 */
async function readMembers(groupId: string) {
  const address = 'GET /crm/contact-groups/:groupId/members';
  return mapResult(await crmData.rows(address, 'contacts?', { params: { groupId } }), (rows) => rows.map(readContact));
}

export function GroupDetail({ group, onBack }: { group: ContactGroup; onBack: () => unknown }) {
  const { groupId, groupName, memberCount = 0 } = group;
  // The groupId in the dependency list makes a different group load its own members. useFollow
  // ties the resource to the contact-groups path, under which removeMember also sends its request.
  const members = useFollow(
    useResource(() => readMembers(groupId), [groupId]),
    '/crm/contact-groups',
  );
  // A group with rules offers no button for adding contacts, since its members follow from the
  // rules. A group without a name shows its id as the title. Search also covers source and tags,
  // although neither has a column here.
  return (
    <Screen
      id="grp-detail"
      title={groupName || groupId}
      description={CRM_WORDS.contacts(memberCount)}
      onBack={onBack}
      mainAction={
        !hasRules(group.filters) && {
          label: lang('Add contacts', 'Ongeza anwani'),
          icon: UserPlus,
          run: pickFromAddressBook,
        }
      }
      moreActions={groupActions(group)}
    >
      <RecordList<ListedContact>
        source={members}
        searchId="grp-detail-search"
        rowKey={(member) => member.contactId}
        searchText={(member) => [...personTexts(member), member.source, ...(member.tags ?? [])]}
        failed={lang('Failed to load', 'Imeshindwa kupakia')}
        empty={lang('No contacts in this group', 'Hakuna anwani kwenye kundi hili')}
        columns={[
          textColumn(WORDS.name(), (member) => member.fullName, { strong: true }),
          phoneColumn((member) => member.phoneNumber, { phone: 'double' }),
          textColumn(WORDS.email(), (member) => member.emailAddress, { phone: 'hidden' }),
          textColumn(CRM_WORDS.company(), (member) => member.companyName),
        ]}
        moreActions={(listed) => [
          {
            label: lang('Export to Excel', 'Hamishia Excel'),
            icon: Download,
            // Exports the rows the list passes in, not the members resource directly. An empty
            // name is dealt with inside exportMembers.
            run: () => exportMembers(groupName, listed),
          },
        ]}
        rowActions={({ contactId }) => [
          { label: lang('Remove from group', 'Ondoa kwenye kundi'), run: () => removeMember(groupId, contactId) },
          { label: CRM_WORDS.toTrash(), danger: true, run: () => trashMember(contactId) },
        ]}
      />
    </Screen>
  );
}
