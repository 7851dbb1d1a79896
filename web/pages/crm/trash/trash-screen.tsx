import type { PeopleIds, TrashEntry } from '#contract/crm/people-requests.ts';
import { formatPhone } from '#contract/phone-number.ts';
import { TRASH_DAYS } from '#contract/trash-days.ts';
import { counted, haveBeen } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { mapResult } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { crmData } from '#features/crm-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import type { BadgeLook } from '#ui/display/badge.tsx';
import { partOf } from '#ui/feedback/loaded.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, textColumn } from '#ui/table/columns.tsx';
import { TrashList } from '#widgets/trash-list.tsx';
import { idsByKind } from '../contacts/people-actions.ts';
import { CRM_WORDS } from '../crm-words.ts';
import { personKinds, sources } from '../records.ts';

const trash = crmData.resource('GET /crm/trash');
const NO_ENTRIES: TrashEntry[] = [];

const idsOf = (entries: TrashEntry[]) => idsByKind(entries.map(({ recordType: kind, recordId: id }) => ({ kind, id })));

function restore(entries: TrashEntry[]): Promise<boolean> {
  return runRequest({
    request: () => crmData.call('POST /crm/trash/restore', { body: idsOf(entries) }),
    success({ restoredLeads = 0, restoredContacts = 0 }) {
      const count = restoredLeads + restoredContacts;
      return lang(`Restored ${count} record(s)`, `Rekodi ${count} ${haveBeen(count, 'rejeshwa')}`);
    },
    failure: () => lang('Restore failed', 'Imeshindwa kurejesha'),
  });
}

async function sendPurge(body: PeopleIds | { all: true }) {
  return mapResult(
    await crmData.call('POST /crm/trash/purge', { body }),
    ({ purgedLeads = 0, purgedContacts = 0 }) => purgedLeads + purgedContacts,
  );
}

function purge(entries: TrashEntry[]): Promise<boolean> {
  return runRequest({
    request: () => sendPurge(idsOf(entries)),
    success: (count) => lang(`Permanently deleted ${count}`, `${count} zimefutwa kabisa`),
    failure: CRM_WORDS.deleteFailed,
  });
}

function emptyTrash(): Promise<boolean> {
  return runRequest({
    request: () => sendPurge({ all: true }),
    success: (count) => lang(`Emptied Trash (${count})`, `Tupio limesafishwa (${count})`),
    failure: () => lang('Empty Trash failed', 'Imeshindwa kusafisha Tupio'),
  });
}

function timeLeft(days: number): BadgeLook {
  const label =
    days > 0
      ? lang(`${counted(days, 'day')} left`, `siku ${days} zimebaki`)
      : lang('purging soon', 'itafutwa karibuni');
  return { label, tone: days <= 5 ? 'danger' : 'neutral' };
}

const forGood = (question: string) =>
  `${question}\n\n${lang('This cannot be undone.', 'Hatua hii haiwezi kutenduliwa.')}`;

export function View() {
  useFresh(trash);
  const days = trash.data?.retentionDays ?? TRASH_DAYS;
  const count = trash.data?.entries?.length ?? 0;
  return (
    <Screen
      id="tab-trash"
      title={count > 0 ? `${WORDS.trash()} (${count})` : WORDS.trash()}
      description={lang(
        `Deleted leads and contacts stay here for ${days} days, then are permanently removed automatically.`,
        `Watarajiwa na anwani zilizofutwa hukaa hapa siku ${days}, kisha hufutwa kabisa.`,
      )}
    >
      <TrashList<TrashEntry>
        source={partOf(trash, ({ entries = NO_ENTRIES }) => entries)}
        rowKey={({ recordType, recordId }) => `${recordType}:${recordId}`}
        failed={lang('Could not load Trash', 'Imeshindwa kupakia Tupio')}
        columns={[
          textColumn(WORDS.name(), (entry) => entry.fullName, { strong: true }),
          badgeColumn(WORDS.type(), ({ recordType }) => personKinds.look(recordType === 'lead' ? 'lead' : 'contact')),
          textColumn(
            lang('Company / Source', 'Kampuni / Chanzo'),
            (entry) => entry.companyName || sources.label(entry.reference),
          ),
          textColumn(
            lang('Phone / Email', 'Simu / Barua pepe'),
            (entry) => formatPhone(entry.phoneNumber) || entry.emailAddress,
          ),
        ]}
        deletedAt={(entry) => entry.deletedAt}
        keptDays={days}
        restore={(entry) => restore([entry])}
        purge={(entry) => purge([entry])}
        ticked={{ restore, purge }}
        purgeAll={emptyTrash}
        words={{
          timeLeft,
          purgeQuestion: ({ length }) =>
            forGood(lang(`Permanently delete ${counted(length, 'record')}?`, `Futa kabisa rekodi ${length}?`)),
          purgeAllQuestion: forGood(
            lang(
              `Permanently delete all ${counted(count, 'record')} in Trash?`,
              `Futa kabisa rekodi zote ${count} zilizo Tupioni?`,
            ),
          ),
        }}
      />
    </Screen>
  );
}
