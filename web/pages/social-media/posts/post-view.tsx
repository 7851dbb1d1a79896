/*
 * Opens one post in a drawer, with its state, media and figures, and lets the user publish, edit
 * or delete it. Deleting and editing first load the whole list, because `copiesOf` finds there the
 * same text waiting on other channels: deletion only names those copies, while an edit can be sent
 * to them too. Publishing is a separate step from editing, needed for drafts and failed posts, and
 * `queueLabel` decides that for the buttons, the form's hint and the media check alike.
 */
import { signal } from '@preact/signals';
import { connectionName, providerLabel, type SocialConnection } from '#contract/social-media/connection.ts';
import { metricTotal, type Post } from '#contract/social-media/post.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { fail, failureText, type Result } from '#core/requests/request.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { formatDateTime } from '#core/time/dates.ts';
import { ActionButtons } from '#ui/actions/action-buttons.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge } from '#ui/display/badge.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { TextAreaField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Drawer } from '#ui/overlay/dialog.tsx';
import { openDialog, forDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { MediaView } from '#widgets/media-view.tsx';
import { ProviderIcon } from '../connections/providers.tsx';
import { fixMediaUrl } from '../media/media-rules.ts';
import { MediaStrip } from '../media/media-strip.tsx';
import { connections, failedAs, scope, snapshots, socialData, posts } from '../social-data.ts';
import { smPublishFailureReason } from './failure-reason.ts';
import { OverXLimit } from './over-x-limit.tsx';
import {
  copiesOf,
  effectiveDate,
  missingMedia,
  passedTimeText,
  postStatuses,
  scheduledTime,
  wallClock,
} from './post-rules.ts';

/**
 * Reads the connections at hand without waiting for them. When the account is not found, the
 * provider's name stands alone.
 */
function networkOf({ provider, connectionId }: Post): string {
  const account = connections().data?.find((known) => known.connectionId === connectionId);
  return dotted(providerLabel(provider), account && connectionName(account));
}

const errorOpening = () => lang('Error: ', 'Hitilafu: ');

/** Which network's copy goes, and which ones stay. */
function deletionQuestion(post: Post, listed: Result<Post[]>): string {
  const question = lang('Delete this post? This cannot be undone.', 'Futa chapisho hili? Haiwezi kutenduliwa.');
  // A list that failed to load does not block the deletion; the question then just leaves out the
  // copies.
  const copies = listed.ok ? copiesOf(post, listed.data) : [];
  if (copies.length === 0) return question;
  // With an X post copied on two Facebook pages, `gone` names the X account and `kept` both pages,
  // parted by a comma.
  const [gone, kept] = [networkOf(post), copies.map(networkOf).join(', ')];
  const rest = lang(
    `It is removed from ${gone} only, and stays on ${kept}.`,
    `Litaondolewa kwenye ${gone} tu, na litabaki kwenye ${kept}.`,
  );
  return `${question} ${rest}`;
}

/**
 * Gives true only when the post is gone, which the drawer uses to decide whether to close.
 */
export async function deletePost(post: Post): Promise<boolean> {
  const { postId } = post;
  // The list is loaded before the question is put, since its wording depends on the copies. Only
  // this one post is deleted.
  return runRequest({
    confirm: {
      message: deletionQuestion(post, await posts().load()),
      danger: true,
    },
    request: () => socialData.call('DELETE /social-media/posts/:postId', { params: { postId } }),
    success: lang('Post deleted', 'Chapisho limefutwa'),
    failure: failedAs(errorOpening(), lang('Failed to delete', 'Imeshindwa kufuta')),
  });
}

/**
 * Serves both the first publishing of a draft and the retry of a failed post; the status before
 * the call picks the words.
 */
function queuePost({ postId, status: before, provider, mediaUrls = [] }: Post): Promise<boolean> {
  const isRetry = before === 'failed';
  if (isRetry) toast(lang('Retrying publish...', 'Inajaribu kuchapisha...'), 'info');
  return runRequest({
    // A post that lacks its media ends here as a failure, without a call to the server.
    async request() {
      // What a stored file is, its address may not tell: the network judges it.
      const missing = mediaUrls.length === 0 && missingMedia(provider, mediaUrls);
      if (missing) return fail(missing);
      const body = { ...scope(), queuedByUserId: actingUserId() };
      const job = await socialData.call('POST /social-media/posts/:postId/queue', { params: { postId }, body });
      // The call can succeed while the job it returns has failed. Such a job is turned into a
      // failure here, or the user would be told that the post was re-queued. If the call itself
      // failed, `reason` is false and its own error goes on.
      const reason = job.ok && smPublishFailureReason(job.data);
      return reason ? fail(reason) : job;
    },
    // The answer may already be `published`; any other status that gets this far is reported as
    // queued.
    success: ({ status }) =>
      status === 'published'
        ? lang('Post published', 'Chapisho limechapishwa')
        : lang('Post re-queued for publishing', 'Chapisho limerudishwa kwenye foleni'),
    failure: {
      ...failedAs(
        isRetry ? lang('Retry failed: ', 'Imeshindwa kujaribu tena: ') : lang('Not published — ', 'Haijachapishwa — '),
        lang('Unknown error', 'Hitilafu isiyojulikana'),
      ),
      order: ['message', 'error', 'failure_reason'],
    },
  });
}

/** The button with which a post that waits for no time goes out; empty for any other. */
function queueLabel({ status }: Post): string {
  // The label doubles as a test: an empty string means that the post needs no press of a button.
  if (status === 'failed') return WORDS.retry();
  return status === 'draft' ? lang('Publish', 'Chapisha') : '';
}

/**
 * Gives the form its starting values and is also the baseline against which `sendToAll` finds the
 * removed media. `when` is taken from `scheduledFor` alone, so a post without a set time starts
 * with an empty field and not with its creation date.
 */
const valuesOf = ({ body, scheduledFor, mediaUrls = [] }: Post) => ({
  text: body ?? '',
  when: wallClock(scheduledFor),
  mediaUrls,
});

type Changes = ReturnType<typeof valuesOf>;

/**
 * Media are sent only if some were removed, so a change of text leaves the stored list untouched.
 * An emptied time is sent as undefined, which keeps the one that was set. `2026-03-05T09:00` goes
 * out as `2026-03-05T09:00:00+03:00`.
 */
function sendChanges(post: Post, { text, when, mediaUrls }: Changes, removed: readonly string[]) {
  return socialData.call('PUT /social-media/posts/:postId', {
    params: { postId: post.postId },
    body: {
      ...scope(),
      body: text.trim(),
      scheduledFor: when ? scheduledTime(when) : undefined,
      mediaUrls: removed.length > 0 ? mediaUrls : undefined,
    },
  });
}

/** The same correction for each copy in turn. The first that fails ends it. */
async function sendToAll(post: Post, copies: readonly Post[], changes: Changes) {
  // The form can only take media away, so what is missing from its list is the whole difference.
  const removed = valuesOf(post).mediaUrls.filter((url) => !changes.mediaUrls.includes(url));
  // Each copy keeps its own list less the removed files. If the post holds a and b, its copy a and
  // c, and a is removed, the post is left with b and the copy with c.
  const leftTo = (one: Post) => valuesOf(one).mediaUrls.filter((url) => !removed.includes(url));
  // A draft or failed post may lose its last picture, since `queuePost` checks again before it
  // goes out. One that waits for its time has no such second check in this drawer.
  const goesByItself = removed.length > 0 && !queueLabel(post);
  // All posts are checked before the first is sent, so a missing video on one network stops the
  // change before any post has it.
  const missing = goesByItself && [post, ...copies].map((one) => missingMedia(one.provider, leftTo(one))).find(Boolean);
  if (missing) return missing;
  // The post itself goes first; if it is refused, no copy is touched.
  let result = await sendChanges(post, changes, removed);
  if (!result.ok) return result;
  for (const copy of copies) {
    result = await sendChanges(copy, { ...changes, mediaUrls: leftTo(copy) }, removed);
    // The posts sent before this one keep the change, so the message names the network at which it
    // stopped.
    if (!result.ok) return fail(`${networkOf(copy)}: ${failureText(result)}`);
  }
  return result;
}

/** Two clients' posts may read the same, as a holiday greeting. While the accounts are not known, so may any. */
function isOfOtherClient(post: Post, copy: Post, accounts: Result<SocialConnection[]>): boolean {
  // Gives undefined for an account that is not in the list and for one without a client.
  const clientOf = ({ connectionId }: Post) =>
    accounts.ok && accounts.data.find((account) => account.connectionId === connectionId)?.clientId;
  // Both kinds of missing client become an empty string, so two posts without a client count as
  // belonging together, while one with and one without do not.
  return !accounts.ok || (clientOf(post) || '') !== (clientOf(copy) || '');
}

async function editPost(post: Post): Promise<unknown> {
  // `forDialog` may come back with nothing, hence the empty array; the edit then ends without a
  // word.
  const [listed, accounts] = (await forDialog(Promise.all([posts().load(), connections().load()]))) ?? [];
  if (!listed || !accounts) return undefined;
  // Without the list the copies cannot be known, so the edit stops here. Failed accounts do not
  // stop it: every copy then merely starts unticked.
  if (!listed.ok) return toast(failureText(listed), 'error');
  const copies = copiesOf(post, listed.data);
  const ofOthers = copies.filter((copy) => isOfOtherClient(post, copy, accounts));
  // Holds the ids that are not to be changed, so copies for the same client start ticked and those
  // of others must be ticked by hand. It lives outside the form's body and therefore outlasts its
  // renders.
  const leftOut = signal<ReadonlySet<string>>(new Set(ofOthers.map(({ postId }) => postId)));
  // Remembers the time as it was when the form opened.
  const stored = wallClock(post.scheduledFor);
  const waitsFor = queueLabel(post);
  return openFormDialog({
    id: 'smEditPostOverlay',
    title: lang('Edit Post', 'Hariri Chapisho'),
    columns: 1,
    initial: valuesOf(post),
    record: editedRecord(posts(), 'postId', post, valuesOf),
    // Only a changed time is checked. A post that failed at 09:00 can still have its text
    // corrected at noon, though 09:00 has passed.
    validate: ({ when }) => ({ when: !!when && when !== stored && passedTimeText(when) }),
    // The ticks are read when the form is sent, but `copies` stays as found when it opened.
    submit: (changes) =>
      writeInBulk(() =>
        sendToAll(
          post,
          copies.filter(({ postId }) => !leftOut.value.has(postId)),
          changes,
        ),
      ),
    success: lang('Post updated', 'Chapisho limesasishwa'),
    failure: failedAs(errorOpening(), lang('Failed to update', 'Imeshindwa kusasisha')),
    // The text may be left empty only while media remain. The hint under the time tells a draft or
    // failed post that a time alone does not send it.
    body: ({ fields }) => (
      <>
        <TextAreaField
          required={fields.mediaUrls.value.length === 0}
          id="smEditBody"
          rows={6}
          field={fields.text}
          label={lang('Content', 'Maudhui')}
          hint={[post, ...copies].some(({ provider }) => provider === 'x') && <OverXLimit text={fields.text.value} />}
        />
        <DateTimeField
          id="smEditSchedule"
          field={fields.when}
          label={lang('Schedule For (optional)', 'Panga muda (si lazima)')}
          hint={
            fields.when.value
              ? waitsFor &&
                lang(
                  `It goes out then only once you also press ${waitsFor}.`,
                  `Halitatoka wakati huo usipobonyeza pia ${waitsFor}.`,
                )
              : stored && lang('Left empty, the set time stays.', 'Ikiachwa wazi, muda uliowekwa unabaki.')
          }
        />
        {copies.length > 0 && (
          <FieldSet legend={lang('Change it there too', 'Badilisha huko pia')}>
            {copies.map((copy) => (
              <CheckboxField
                key={copy.postId}
                label={networkOf(copy)}
                value={!leftOut.value.has(copy.postId)}
                onChange={(isIncluded: boolean) => {
                  // The id is taken out first in either case, then put back if the box was
                  // cleared.
                  const others = [...leftOut.value].filter((postId) => postId !== copy.postId);
                  // A new set each time: a signal notices a new value, not a change inside the old
                  // one.
                  leftOut.value = new Set(isIncluded ? others : [...others, copy.postId]);
                }}
              />
            ))}
          </FieldSet>
        )}
        <MediaStrip
          urls={fields.mediaUrls.value}
          onRemove={(url) => (fields.mediaUrls.value = fields.mediaUrls.value.filter((kept) => kept !== url))}
        />
      </>
    ),
  });
}

/**
 * Takes the whole post spread as props but uses only its id.
 */
function PostFigures({ postId }: Post) {
  return (
    <Loaded resource={snapshots()}>
      {(all) => {
        // The snapshots cover all posts, so those of this one are picked out before the totals are
        // made.
        const own = all.filter((snapshot) => snapshot.postId === postId);
        const facts = [
          { label: lang('Reach', 'Waliofikiwa'), value: formatNumber(metricTotal(own, 'reach')) },
          { label: lang('Likes', 'Walioipenda'), value: formatNumber(metricTotal(own, 'likes')) },
          { label: lang('Comments', 'Maoni'), value: formatNumber(metricTotal(own, 'comments')) },
          { label: lang('Shares', 'Walioisambaza'), value: formatNumber(metricTotal(own, 'shares')) },
        ];
        return <Facts facts={facts} />;
      }}
    </Loaded>
  );
}

function PostDetails({ post, onDeleted }: { post: Post; onDeleted: () => void }) {
  const account = connections().data?.find(({ connectionId }) => connectionId === post.connectionId);
  const { label, tone } = postStatuses.look(post.status);
  // A stored post is read the same way as a publish job; the result is empty, and no notice shows,
  // unless its status is `failed`.
  const reason = smPublishFailureReason(post);
  // A published post shows its figures and loses the edit button, but can still be deleted.
  const isPublished = post.status === 'published';
  return (
    <Stack>
      <Row wrap={false}>
        <ProviderIcon provider={post.provider} />
        <strong class="post-text">{dotted(providerLabel(post.provider), account && connectionName(account))}</strong>
      </Row>
      <Row>
        <Badge tone={tone}>{label}</Badge>
        <span class="muted">{formatDateTime(effectiveDate(post))}</span>
      </Row>
      {reason && <Notice tone="danger">{reason}</Notice>}
      <p class="post-text">{post.body}</p>
      {post.mediaUrls?.map((url) => (
        <MediaView url={fixMediaUrl(url)} />
      ))}
      {isPublished && <PostFigures {...post} />}
      <ActionButtons
        actions={[
          !!queueLabel(post) && { label: queueLabel(post), run: () => queuePost(post) },
          !isPublished && { label: WORDS.edit(), run: () => editPost(post) },
          { label: WORDS.delete(), danger: true, run: async () => (await deletePost(post)) && onDeleted() },
        ]}
      />
    </Stack>
  );
}

function PostView({ postId, close }: { postId: string; close: () => void }) {
  // Loaded by its id and not looked up in the list, so it can be opened from any place that knows
  // the id.
  const post = socialData.useResource('GET /social-media/posts/:postId', {
    bare: true,
    params: { postId },
    query: scope(),
  });
  return (
    <Drawer title={lang('Post', 'Chapisho')}>
      <Loaded resource={post} failed={lang('Could not load post', 'Imeshindwa kupakia chapisho')}>
        {(loaded) => <PostDetails post={loaded} onDeleted={close} />}
      </Loaded>
    </Drawer>
  );
}

/**
 * The dialog's own `close` is handed down as `onDeleted`, so a deleted post does not stay on view.
 */
export const openPost = (postId: string) => openDialog((close) => <PostView postId={postId} close={close} />);
