/*
 * Shows the activity log below a card of client messages. The messages come from an inbox kept
 * here, the log from the resource shared through the activity data module, and `View` asks for
 * both to be fresh. The client chosen in the filter lives in a signal that `FirmLog` reads to
 * narrow the rows. A click on a message leads to a thread or to a single activity, depending on
 * the kind of thread it belongs to.
 */
import { signal } from '@preact/signals';
import { MessageSquare } from 'lucide-preact';
import { useMemo } from 'preact/hooks';
import type { ClientMessage } from '#contract/attorneys/case-records.ts';
import { MINUTE_MS } from '#contract/durations.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { useFresh } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { LoadFailure } from '#ui/feedback/loaded.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { roleView } from '../access.ts';
import { firm } from '../firm-data.ts';
import { FirmScreen } from '../firm-screen.tsx';
import { clientName, clientsById } from '../labels/record-names.ts';
import { useNarrowedRows } from '../narrowed-rows.ts';
import { canSeeAllFieldLog } from '../roles/role-view.ts';
import { activityLog, openActivity } from './activity-data.ts';
import { ActivityTable } from './activity-table.tsx';

const inbox = firm.resource('GET /attorneys/client-messages', { query: { limit: 20 } });
/**
 * Kept at module level, so the chosen client is still set when the screen is left and opened
 * again.
 */
const chosenClient = signal('');

/**
 * A body of up to 110 characters is shown whole; one of 111 is cut to 107 and an ellipsis, 108 in
 * all. A message with two attachments and no text gives just `📎2`, because the trim removes the
 * space before the clip.
 */
function excerpt({ body = '', attachments = [] }: ClientMessage): string {
  const text = body.length > 110 ? `${body.slice(0, 107)}…` : body;
  return attachments.length > 0 ? `${text} 📎${attachments.length}`.trim() : text;
}

async function openMessage({ threadKind, activityId }: ClientMessage, title: string): Promise<void> {
  // Messages outside a task or matter thread are opened as plain activities, by their unchanged
  // id.
  if (threadKind !== 'task' && threadKind !== 'matter') return openActivity(activityId);
  const code = await forDialog(import('./activity-drawer.tsx'));
  if (!code) return;
  // In a thread message the activity id begins with the thread kind and one separating character.
  // The slice drops both, 5 characters for `task` and 7 for `matter`, and leaves the id of the
  // record. The drawer's own result is not awaited.
  void code.openThreadDrawer({ threadKind, recordId: activityId.slice(threadKind.length + 1) }, title);
}

function ClientMessages() {
  const state = inbox.state.value;
  if (state.status === 'failed') {
    return (
      <LoadFailure
        failure={state.failure}
        title={lang('Could not load client messages.', 'Imeshindwa kupakia ujumbe wa wateja.')}
        onRetry={() => inbox.reload()}
      />
    );
  }
  // The defaults cover the time before any answer has arrived, so the card stays hidden while
  // loading as well as when there are no messages. The unread number is taken from the answer and
  // not counted from the six rows shown, so it can be higher than six.
  const { messages = [], unread = 0 } = inbox.data ?? {};
  if (messages.length === 0) return null;
  return (
    <Card
      title={lang('Client messages', 'Ujumbe wa wateja')}
      actions={unread > 0 && <Badge tone="accent">{lang(`${unread} new`, `${unread} mpya`)}</Badge>}
    >
      <ItemList>
        {messages.slice(0, 6).map((message) => {
          // The author's name stands in when the message has no client name. The same title heads
          // the thread drawer.
          const title = dotted(message.clientName || message.authorName, message.activityPurpose);
          return (
            <Item
              title={title}
              detail={dotted(excerpt(message), formatDateTime(message.createdAt))}
              leading={<IconBox icon={MessageSquare} tone={message.readByStaffAt ? 'neutral' : 'accent'} />}
              onClick={() => openMessage(message, title)}
            />
          );
        })}
      </ItemList>
    </Card>
  );
}

function FirmLog() {
  const clientId = chosenClient.value;
  const source = useNarrowedRows(activityLog, {
    choice: clientId,
    // Asks the server for the chosen client's activities, so older ones can appear that the
    // general log did not bring along.
    read: () => firm.rows('GET /attorneys/activities', 'activities?', { query: { clientId } }),
    idOf: (activity) => activity.activityId,
  });
  const clients = clientsById.value;
  // The options are rebuilt only when the `clients` object itself is replaced; changing it in
  // place would leave old names in the filter.
  const options = useMemo(
    () => [...clients].map(([value, client]) => ({ value, label: clientName(client) })),
    [clients],
  );
  return (
    <ActivityTable
      source={source}
      filters={[
        {
          label: lang('Client', 'Mteja'),
          all: lang('All clients', 'Wateja wote'),
          options,
          value: (activity) => activity.clientId,
          chosen: chosenClient,
        },
      ]}
      empty={lang('No activity logged yet', 'Bado hakuna shughuli iliyorekodiwa')}
    />
  );
}

export function View() {
  useFresh(inbox, MINUTE_MS);
  useFresh(activityLog);
  // The role changes only this wording; the requests made here are the same for everyone.
  const description = canSeeAllFieldLog(roleView.value)
    ? lang('The whole firm’s work', 'Kazi za kampuni nzima')
    : lang('Your own entries', 'Ulizorekodi wewe');
  return (
    <FirmScreen section="fieldlog" title={lang('Activity log', 'Kumbukumbu za shughuli')} description={description}>
      <ClientMessages />
      <FirmLog />
    </FirmScreen>
  );
}
