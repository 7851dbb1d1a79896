import { useSignal } from '@preact/signals';
import { Images, Send, Trash2 } from 'lucide-preact';
import type { Post } from '#contract/social-media/post.ts';
import { lang } from '#core/language.ts';
import { writeInBulk } from '#core/requests/changes.ts';
import { type Result, succeed } from '#core/requests/request.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { Card } from '#ui/display/card.tsx';
import { EmptyState } from '#ui/feedback/empty-state.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Dialog } from '#ui/overlay/dialog.tsx';
import { forDialog, openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { mediaName, MediaTile, MediaView } from '#widgets/media-view.tsx';
import { smOpenPublishModal } from '../frame/openers.ts';
import { posts, socialData } from '../social-data.ts';
import { fixMediaUrl, libraryOf, mediaKey } from './media-rules.ts';
import './media.css';

const PAGE = 36;

/** Read afresh and for every client, since one picture may have gone to several. */
const everyPost = () => socialData.rows('GET /social-media/posts', 'posts?');

/**
 * The url must already be in its fixed form, as those from libraryOf are; only the post's own
 * addresses are converted here.
 */
const shows = (url: string, { mediaUrls = [] }: Post) => mediaUrls.some((other) => fixMediaUrl(other) === url);

/** A network may refuse a post that has lost its only picture. */
async function deletionQuestion(url: string): Promise<string> {
  const question = lang('Delete this media? It will be permanently removed.', 'Futa faili hili? Litaondolewa kabisa.');
  // A failed read does not block the deletion. The question then says that the affected posts are
  // unknown.
  const all = await everyPost();
  if (!all.ok) {
    const unknown = lang(
      'The posts could not be read, so it is not known which of them lose it.',
      'Machapisho hayakusomeka, hivyo haijulikani ni yapi yatalikosa.',
    );
    return `${question} ${unknown}`;
  }
  // Published posts are left out of the count, though they lose the address too. If three posts
  // carry the file and one is published, the question speaks of 2.
  const count = all.data.filter((post) => post.status !== 'published' && shows(url, post)).length;
  if (count === 0) return question;
  const losing = lang(
    count === 1 ? '1 post that has not gone out yet loses it.' : `${count} posts that have not gone out yet lose it.`,
    `Machapisho ${count} ambayo hayajatoka yatalikosa.`,
  );
  return `${question} ${losing}`;
}

/** The posts lose the file only once it is gone. */
async function removeEverywhere(url: string): Promise<Result> {
  // Read again, because posts may have changed while the question stood open. If this fails,
  // nothing has been deleted yet.
  const all = await everyPost();
  if (!all.ok) return all;
  const key = mediaKey(url);
  // A file that lies elsewhere has no key. There is nothing to delete from storage then, but the
  // posts still lose its address.
  const deleted = key ? await socialData.call('POST /social-media/media/delete', { body: { key } }) : succeed({});
  if (!deleted.ok) return deleted;
  const updates = all.data.flatMap(({ postId, mediaUrls }) => {
    const kept = mediaUrls?.filter((other) => fixMediaUrl(other) !== url);
    // Equal lengths mean the post does not carry the file, so no request is made. A post with [a,
    // b] that loses b keeps [a], and 1 against 2 leads to an update. Posts without mediaUrls
    // compare undefined with undefined and are skipped as well.
    if (kept?.length === mediaUrls?.length) return [];
    return [socialData.call('PUT /social-media/posts/:postId', { params: { postId }, body: { mediaUrls: kept } })];
  });
  // The updates run side by side, and the first failed one in list order becomes the answer. By
  // then the file is gone and other posts may already be changed; nothing is rolled back.
  return (await Promise.all(updates)).find(({ ok }) => !ok) ?? deleted;
}

async function deleteMedia(url: string) {
  const message = await forDialog(deletionQuestion(url));
  // Without a message there is nothing to confirm, so the deletion ends here.
  if (!message) return false;
  return runRequest({
    confirm: { message, danger: true },
    // The file's deletion and the post updates all run within one bulk write.
    request: () => writeInBulk(() => removeEverywhere(url)),
    success: lang('Media deleted', 'Faili limefutwa'),
  });
}

function showMedia(url: string) {
  return openDialog(() => (
    <Dialog title={mediaName(url)}>
      <Stack align="center">
        <MediaView url={url} />
      </Stack>
    </Dialog>
  ));
}

function Library({ urls }: { urls: string[] }) {
  // Grows by a page per click. With 80 files the grid shows 36, then 72, then all 80, and the
  // button goes because 108 is past the end.
  const shown = useSignal(PAGE);
  if (urls.length === 0) {
    return (
      <EmptyState icon={Images}>
        {lang(
          'The pictures and videos of your posts gather here.',
          'Picha na video za machapisho yako hukusanyika hapa.',
        )}
      </EmptyState>
    );
  }
  return (
    <Stack>
      <div class="media-grid">
        {urls.slice(0, shown.value).map((url) => (
          <div key={url}>
            <button type="button" class="media-open" onClick={() => showMedia(url)}>
              <MediaTile url={url} />
            </button>
            <Row justify="between" wrap={false}>
              <span class="truncate muted">{mediaName(url)}</span>
              <IconButton
                size="small"
                icon={Trash2}
                label={lang(`Delete ${mediaName(url)}`, `Futa ${mediaName(url)}`)}
                onClick={() => deleteMedia(url)}
              />
            </Row>
          </div>
        ))}
      </div>
      {urls.length > shown.value && (
        <Button onClick={() => (shown.value += PAGE)}>{lang('Show more', 'Onyesha zaidi')}</Button>
      )}
    </Stack>
  );
}

export function View() {
  return (
    <Screen
      id="tab-library"
      title={lang('Media', 'Picha na video')}
      mainAction={{ label: lang('Create Post', 'Unda Chapisho'), icon: Send, run: () => smOpenPublishModal() }}
    >
      <Card>
        <Loaded resource={posts()}>{(all) => <Library urls={libraryOf(all)} />}</Loaded>
      </Card>
    </Screen>
  );
}
