/*
 * Opens drawers for one logged activity or for a client's message thread. The activity drawer
 * loads its record, shows the facts and files, and offers publishing and a client report where
 * they apply. Both drawers share Conversation, which shows a thread, sends replies and announces a
 * change once the thread has loaded. The callers supply the resource to read and the function that
 * posts, so Conversation knows nothing of the addresses behind them.
 */
import { useEffect, useMemo } from 'preact/hooks';
import type { Activity, ThreadComment } from '#contract/attorneys/case-records.ts';
import { lang } from '#core/language.ts';
import { announceChanges } from '#core/requests/changes.ts';
import { failureText, type Result } from '#core/requests/request.ts';
import type { Resource } from '#core/requests/resource.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded, partOf } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { createTypedSave } from '#ui/form/form-save.ts';
import { tellWarning } from '#ui/form/use-form.ts';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { RecordDrawer } from '#ui/overlay/record-drawer.tsx';
import { MessageComposer } from '#widgets/message-thread/message-composer.tsx';
import { MessageThread } from '#widgets/message-thread/message-thread.tsx';
import { may } from '../access.ts';
import { publishAction } from '../case-file/case-actions.tsx';
import { clientReportAction } from '../client-reports/report-action.ts';
import { AttachedFiles } from '../field-log/case-files.tsx';
import { LOG_WORDS, positionText } from '../field-log/log-fields.tsx';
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
  /** Names the conversation. */
  name: string;
}

/**
 * Whatever the client did not write counts as own, so a colleague's reply appears on the firm's
 * side too. Files go below the text, but a message without text shows them as its body and leaves
 * the footer empty.
 */
function describeComment({ authorKind, authorName = '', createdAt, body, attachments = [] }: ThreadComment) {
  const files = <AttachedFiles files={attachments} />;
  return {
    author: authorName,
    own: authorKind !== 'client',
    sentAt: createdAt,
    body: body || files,
    footer: body && files,
  };
}

function Conversation({ thread, reply, name }: ConversationProps) {
  // Callers pass a new reply function at every render, so the save is rebuilt by name instead. It
  // keeps the first function given for that name, which holds as long as the name identifies the
  // same thread that the function posts to.
  const save = useMemo(() => createTypedSave(reply), [name]);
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
            empty={lang(
              'No messages yet. The client can write from their portal.',
              'Bado hakuna ujumbe. Mteja anaweza kuandika kutoka portal yake.',
            )}
          />
          <MessageComposer
            name={`law-client:${name}`}
            placeholder={lang('Reply to the client…', 'Mjibu mteja…')}
            maxLength={2000}
            sendLabel={lang('Send reply', 'Tuma jibu')}
            onSend={async (text) => {
              // Three outcomes: a failure shows an error and keeps the text, a warning is told and
              // also keeps the text, and a plain success confirms the sending. Just the last
              // returns true.
              const { result, warning } = await save(text);
              if (!result.ok) toast(failureText(result, firmFailure()), 'error');
              else if (warning) tellWarning(warning);
              else toast(lang('Reply sent to the client', 'Jibu limetumwa kwa mteja'));
              // What was corrected too late stays in the box, for another message.
              return result.ok && !warning;
            }}
          />
        </>
      )}
    </Loaded>
  );
}

function ActivityConversation({ activityId }: Pick<Activity, 'activityId'>) {
  const params = { activityId };
  const thread = firm.useResource('GET /attorneys/activities/:activityId/comments', { params });
  // Undefined until the thread arrives. Neither that nor zero adds a number to the title, while
  // three comments add (3).
  const count = thread.data?.comments?.length;
  return (
    <Card title={lang('Messages with the client', 'Mazungumzo na mteja') + (count ? ` (${count})` : '')}>
      <Conversation
        name={activityId}
        thread={thread}
        reply={(body) => firm.call('POST /attorneys/activities/:activityId/comments', { params, body: { body } })}
      />
    </Card>
  );
}

/**
 * The first seven facts are listed even when empty, whereas the later ones are passed on only if
 * they have a value. The double negation turns an empty string into false. The conversation needs
 * both a client and an activity that is visible to that client.
 */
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
          !!activity.actionsTaken && { label: LOG_WORDS.actionsTaken(), value: activity.actionsTaken, wide: true },
          !!activity.nextSteps && { label: LOG_WORDS.nextSteps(), value: activity.nextSteps, wide: true },
          !!activity.institution && { label: lang('Institution', 'Taasisi'), value: activity.institution },
          !!activity.taskTitle && { label: lang('Task', 'Kazi'), value: activity.taskTitle },
          activity.geo && { label: 'GPS', value: positionText(activity.geo) },
        ]}
      />
      <AttachedFiles files={activity.attachmentFileIds?.map((documentId) => ({ documentId })) ?? []} />
      {activity.clientId && activity.clientVisible && <ActivityConversation activityId={activity.activityId} />}
    </>
  );
}

export function openActivityDrawer(activityId: string) {
  const params = { activityId };
  // Created once for each opening, outside the render callback, so redrawing the drawer keeps the
  // same action.
  const publish = publishAction(() =>
    firm.call('POST /attorneys/activities/:activityId/publish', { params, body: {} }),
  );
  // The callback calls a hook, so it must do so unconditionally at each render. The reply may hold
  // the record under activity or be the record itself, and both forms are reduced to the bare
  // record. Publishing is offered while there is a client, the activity is not yet visible to
  // them, and the member may write activities. A purpose that yields no shown name is replaced by
  // the label of the kind.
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
        actions: [
          Boolean(activity.clientId) && !activity.clientVisible && may('activities.write') && publish,
          clientReportAction(activity.clientId),
        ],
        tabs: [{ id: 'facts', label: '', content: <ActivityFacts activity={activity} /> }],
      })}
    />
  ));
}

/** What a client has written about a task or a whole case. */
export function openThreadDrawer(params: { threadKind: string; recordId: string }, title: string) {
  // The name joins kind and id, so records of different kinds with the same id do not share a save
  // or a composer name. Kind a with id 7 gives a:7, and the composer is then named law-client:a:7.
  return openDialog(() => (
    <Drawer title={title}>
      <Conversation
        name={`${params.threadKind}:${params.recordId}`}
        thread={firm.useResource('GET /attorneys/threads/:threadKind/:recordId/comments', { params })}
        reply={(body) =>
          firm.call('POST /attorneys/threads/:threadKind/:recordId/comments', { params, body: { body } })
        }
      />
    </Drawer>
  ));
}
