/*
 * Lists the contact groups and switches to the detail of the one that is open. The open group, the
 * ticked groups and the status text are signals at module level, so they survive when View swaps
 * GroupList for GroupDetail and back. Syncs report into status through reportOn, while creating,
 * deleting and messaging are handed to the shared group actions and openers.
 */
import { signal } from '@preact/signals';
import { Funnel, Globe, MessageCircle, Plus, RefreshCw } from 'lucide-preact';
import type { ContactGroup } from '#contract/crm/contact.ts';
import { hasRules } from '#contract/crm/group-rules.ts';
import { sumBy } from '#contract/money.ts';
import { counted } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { syncGoogleLabels } from '#features/google-contacts/sync.ts';
import { reportOn, type Status, StatusLine } from '#features/status-line.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, numberColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { CRM_WORDS } from '../crm-words.ts';
import { openCrmEmailCompose, openCrmSmsCampaign, openSmartGroupBuilder } from '../openers.ts';
import { groups } from '../records.ts';
import { createGroup, deleteGroup, syncWhatsAppLeads } from './group-actions.ts';
import { GroupDetail, groupActions } from './group-detail.tsx';

const status = signal<Status>();
/**
 * Holds group ids, as given by rowKey, so ticks still match after the groups are loaded again as
 * new objects.
 */
const picked = signal<ReadonlySet<string>>(new Set());
/**
 * Undefined means the list is showing. Only the id is stored, so the detail is drawn from the
 * latest loaded group and not from an old copy.
 */
const openId = signal<string>();

function pickedText(ticked: ContactGroup[]): string {
  // An upper bound, because a contact in two ticked groups is counted twice: groups of 10 and 5
  // that share 3 people show 15, though only 12 people would be reached.
  const most = sumBy(ticked, (group) => group.memberCount);
  return lang(
    `${counted(ticked.length, 'group')} selected · up to ${most} contacts`,
    `Makundi ${ticked.length} yamechaguliwa · hadi anwani ${most}`,
  );
}

function GroupList() {
  // Shared by the row click and the Open action. Setting the id is enough, as View reads it and
  // redraws.
  const open = ({ groupId }: ContactGroup) => (openId.value = groupId);
  // The Smart and Manual badges use the same hasRules test that decides in the detail whether
  // contacts can be added by hand. For several ticked groups the SMS opener gets ids only, while
  // the email opener gets the whole groups.
  return (
    <Screen
      id="tab-groups"
      title={lang('Groups', 'Makundi')}
      mainAction={{ label: lang('Smart group', 'Kundi mahiri'), icon: Funnel, run: () => openSmartGroupBuilder() }}
      moreActions={[
        {
          label: lang('Sync', 'Sawazisha'),
          icon: RefreshCw,
          actions: [
            {
              label: lang('WhatsApp leads', 'Watarajiwa wa WhatsApp'),
              icon: MessageCircle,
              // Both syncs write to the same status signal, so the line shows whichever reported
              // last.
              run: () => reportOn(status, syncWhatsAppLeads),
            },
            {
              label: lang('Google labels', 'Lebo za Google'),
              icon: Globe,
              run: () => reportOn(status, syncGoogleLabels),
            },
          ],
        },
        { label: lang('New group', 'Kundi jipya'), icon: Plus, run: () => void createGroup() },
      ]}
    >
      <StatusLine id="grp-status" status={status} />
      <RecordList<ContactGroup>
        id="grp-list"
        source={groups}
        rowKey={(group) => group.groupId}
        empty={lang('No contact groups yet', 'Bado hakuna makundi ya anwani')}
        failed={lang('Could not load groups', 'Imeshindwa kupakia makundi')}
        columns={[
          textColumn(lang('Group', 'Kundi'), (group) => group.groupName, { strong: true }),
          badgeColumn(WORDS.type(), ({ filters }) =>
            hasRules(filters)
              ? { label: lang('Smart', 'Mahiri'), tone: 'accent' }
              : { label: lang('Manual', 'La kawaida') },
          ),
          numberColumn(lang('Contacts', 'Anwani'), (group) => group.memberCount ?? 0),
        ]}
        onRowClick={open}
        rowActions={(group) => [
          { label: WORDS.open(), run: () => open(group) },
          ...groupActions(group),
          { label: WORDS.delete(), danger: true, run: () => deleteGroup(group) },
        ]}
        selection={picked}
        bulkLabel={pickedText}
        bulkActions={(ticked) => [
          { label: CRM_WORDS.sendSms(), run: () => openCrmSmsCampaign(ticked.map(({ groupId }) => groupId)) },
          { label: CRM_WORDS.sendEmail(), run: () => openCrmEmailCompose({ groups: ticked }) },
        ]}
      />
    </Screen>
  );
}

export function View() {
  useFresh(groups);
  // Looks the group up on every render. If it has been deleted, or the groups are not loaded yet,
  // nothing is found and the list is shown instead of a detail without data.
  const opened = groups.data?.find(({ groupId }) => groupId === openId.value);
  // Going back clears the id only; the ticks in picked are still there when the list returns.
  return opened ? <GroupDetail group={opened} onBack={() => (openId.value = undefined)} /> : <GroupList />;
}
