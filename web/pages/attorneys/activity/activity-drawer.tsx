import { useEffect } from 'preact/hooks';
import type { Activity, ThreadComment } from '#contract/attorneys/case-records.ts';
import { announceChanges } from '#core/changes.ts';
import { formatDateTime } from '#core/dates.ts';
import { lang } from '#core/language.ts';
import type { Result } from '#core/request.ts';
import type { Resource } from '#core/resource.ts';
import { Card } from '#ui/card.tsx';
import { Facts } from '#ui/facts.tsx';
import { Loaded, partOf } from '#ui/loaded.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { runRequest } from '#ui/run-request.ts';
import { MessageComposer } from '#widgets/message-thread/message-composer.tsx';
import { MessageThread } from '#widgets/message-thread/message-thread.tsx';
import { may } from '../access.ts';
import { publishAction } from '../case-file/case-actions.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { shownName } from '../labels/human-label.ts';
import { caseLabel, clientLabel } from '../labels/record-names.ts';
import { activityKinds } from '../labels/terms.ts';
import { activityTime, loggerOf } from './activity-data.ts';
import { visibilityOf } from './activity-table.tsx';

interface ConversationProps {
  thread: Resource<{ comments?: ThreadComment[] }>;
  reply: (body: string) => Promise<Result>;
}

function describeComment({ authorKind, authorName = '', createdAt, body, attachments = [] }: ThreadComment) {
  const files = attachments.map(({ title = '' }) => `📎 ${title}`);
  return {
    author: authorName,
    own: authorKind !== 'client',
    sentAt: createdAt,
    body: [body, ...files].filter(Boolean).join('\n'),
  };
}

function Conversation({ thread, reply }: ConversationProps) {
  // The server counts a thread that it has handed out as read.
  useEffect(() => thread.data && announceChanges('/attorneys/client-messages'), [thread.data]);
  return (
    <Loaded resource={thread}>
      {({ comments = [] }) => (
        <>
          <MessageThread
            messages={comments}
            messageKey={(comment, index) => comment.commentId ?? String(index)}
            describe={describeComment}
            empty={lang('No messages yet', 'Bado hakuna ujumbe')}
          />
          <MessageComposer
            placeholder={lang('Reply to the client…', 'Mjibu mteja…')}
            onSend={(text) => runRequest({ request: () => reply(text), failure: firmFailure() })}
          />
        </>
      )}
    </Loaded>
  );
}

function ActivityConversation({ activityId }: Pick<Activity, 'activityId'>) {
  const params = { activityId };
  return (
    <Card title={lang('Messages with the client', 'Mazungumzo na mteja')}>
      <Conversation
        thread={firm.useResource('GET /attorneys/activities/:activityId/comments', { params })}
        reply={(body) => firm.call('POST /attorneys/activities/:activityId/comments', { params, body: { body } })}
      />
    </Card>
  );
}

function ActivityFacts({ activity }: { activity: Activity }) {
  return (
    <>
      <Facts
        facts={[
          { label: lang('Client', 'Mteja'), value: clientLabel(activity.clientId) },
          { label: lang('When', 'Lini'), value: formatDateTime(activityTime(activity)) },
          { label: lang('Logged by', 'Aliyerekodi'), value: loggerOf(activity) },
          { label: lang('Kind', 'Aina'), value: activityKinds.label(activity.kind) },
          { label: lang('Location', 'Mahali'), value: activity.location },
          { label: lang('Minutes', 'Dakika'), value: activity.durationMinutes },
          { label: lang('Findings', 'Yaliyobainika'), value: activity.findings, wide: true },
        ]}
      />
      {activity.clientId && activity.clientVisible && <ActivityConversation activityId={activity.activityId} />}
    </>
  );
}

export function openActivityDrawer(activityId: string) {
  const params = { activityId };
  const publish = publishAction(() =>
    firm.call('POST /attorneys/activities/:activityId/publish', { params, body: {} }),
  );
  return openDialog(() => (
    <RecordDrawer
      source={partOf(firm.useResource('GET /attorneys/activities/:activityId', { params }), (reply) =>
        'activity' in reply ? reply.activity : reply,
      )}
      kind={lang('Activity', 'Shughuli')}
      describe={(activity) => ({
        name: shownName(activity.purpose) || activityKinds.label(activity.kind),
        description: caseLabel({ matterNo: activity.matterNo, title: activity.matterTitle }),
        badge: visibilityOf(activity),
        actions: [Boolean(activity.clientId) && !activity.clientVisible && may('activities.write') && publish],
        tabs: [{ id: 'facts', label: '', content: <ActivityFacts activity={activity} /> }],
      })}
    />
  ));
}

/** What a client has written about a task or a whole case. */
export function openThreadDrawer(params: { threadKind: string; recordId: string }, title: string) {
  return openDialog(() => (
    <Drawer title={title}>
      <Conversation
        thread={firm.useResource('GET /attorneys/threads/:threadKind/:recordId/comments', { params })}
        reply={(body) =>
          firm.call('POST /attorneys/threads/:threadKind/:recordId/comments', { params, body: { body } })
        }
      />
    </Drawer>
  ));
}
