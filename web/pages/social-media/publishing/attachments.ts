/*
 * Holds the media of one post in the making: the list of addresses, a thumbnail, and the state of
 * uploads. Chosen files go through one queue, and each is checked, sent and then entered in the
 * signals that the form reads. `unused` tracks which stored files belong to nobody yet, so that
 * `remove` may delete those and `handOver` can end that right once a post carries them.
 */
import { computed, signal } from '@preact/signals';
import { isVideoUrl } from '#contract/social-media/post.ts';
import type { UploadProgress } from '#core/files/upload.ts';
import { lang } from '#core/language.ts';
import { type Failure, failureText } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { mediaName } from '#widgets/media-view.tsx';
import { mediaKey } from '../media/media-rules.ts';
import { uploadMedia } from '../media/upload-media.ts';
import { socialData } from '../social-data.ts';

export const MEGABYTE = 1024 * 1024;

/**
 * `media` files join the list; a `thumbnail` takes the single place beside it.
 */
export type Purpose = 'media' | 'thumbnail';

export const storageFull = () =>
  lang(
    'Storage limit reached (10 GB). Delete old media or wait for auto-cleanup.',
    'Hifadhi imejaa (GB 10). Futa mafaili ya zamani au subiri yasafishwe.',
  );

function uploadFailure(failure: Failure, purpose: Purpose, { size }: File): string {
  const { status, data } = failure;
  // An answer that could not be read has no error code to look up, so its raw text is shown with
  // the status.
  if (data.error === 'unreadable_response') {
    return lang(`Upload failed (status ${status}): `, `Imeshindwa kupakia (hali ${status}): `) + String(data.text);
  }
  // A known code gets its own sentence. The others use the first of `detail`, `message` and
  // `error` that serves, after an opening that tells a thumbnail from other media.
  return failureText(failure, {
    opening:
      purpose === 'thumbnail'
        ? lang('Thumbnail upload failed: ', 'Imeshindwa kupakia jalada: ')
        : lang('Upload failed: ', 'Imeshindwa kupakia: '),
    fallback: lang('Unknown error', 'Hitilafu isiyojulikana'),
    unreachable: lang(`Upload failed — network error (status ${status})`, 'Imeshindwa kupakia — hitilafu ya mtandao'),
    order: ['detail', 'message', 'error'],
    codes: {
      storage_limit_exceeded: storageFull(),
      // The sheet takes longer videos, for which this limit is not the one.
      ...(size <= 20 * MEGABYTE && {
        file_too_large: lang('File too large (max 20 MB per file).', 'Faili ni kubwa mno (mwisho MB 20 kwa faili).'),
      }),
      upload_timeout: lang(
        'Upload timed out — file too large or slow connection',
        'Muda wa kupakia umeisha — faili ni kubwa au mtandao ni wa polepole',
      ),
    },
  });
}

/** The media of a post that is being written. `sizeProblem` holds the limits of the place where it is written. */
export function createAttachments(sizeProblem: (file: File, purpose: Purpose) => string | false) {
  const urls = signal<string[]>([]);
  const thumbnail = signal('');
  const pending = signal(0);
  const progress = signal<UploadProgress & { name: string }>();
  /** The names of the files that were uploaded here and that no post carries yet. */
  const unused = new Map<string, string>();
  // The tail of the chain of uploads; each new file is hung on its end.
  let queue = Promise.resolve();

  function add(url: string): void {
    // An address already in the list is not added twice. The list is replaced, not pushed to, so
    // that the signal notices.
    if (!urls.value.includes(url)) urls.value = [...urls.value, url];
  }

  async function send(file: File, purpose: Purpose): Promise<void> {
    // A file whose type the browser does not know has an empty `type` and is let through; only a
    // known type other than an image is refused.
    const isNoPicture = purpose === 'thumbnail' && file.type !== '' && !file.type.startsWith('image/');
    const problem = isNoPicture
      ? lang('Thumbnail must be an image', 'Jalada lazima liwe picha')
      : sizeProblem(file, purpose);
    // A refused file ends with a toast and a normal return, so the next in the queue still gets
    // its turn.
    if (problem) return toast(problem, 'error');

    progress.value = { name: file.name, sent: 0, total: file.size };
    const result = await uploadMedia(file, { onProgress: (sent) => (progress.value = { ...sent, name: file.name }) });
    // Cleared before the result is looked at, so the bar also goes after a failed upload.
    progress.value = undefined;
    if (!result.ok) return toast(uploadFailure(result, purpose, file), 'error');

    // Entered before the address shows in the list, so its name is known at the first render.
    unused.set(result.data.url, result.data.name);
    if (purpose === 'thumbnail') thumbnail.value = result.data.url;
    else add(result.data.url);
    return toast(
      purpose === 'thumbnail'
        ? lang('Thumbnail added', 'Jalada limeongezwa')
        : lang('Media uploaded', 'Faili limepakiwa'),
    );
  }

  /** One at a time, in the order given. */
  function upload(files: File[], purpose: Purpose = 'media'): void {
    // All files count from the start: three give 3, then 2, 1 and 0 as each ends, whether it was
    // uploaded or refused.
    pending.value += files.length;
    for (const file of files) queue = queue.then(() => send(file, purpose)).finally(() => (pending.value -= 1));
  }

  function remove(url: string): void {
    urls.value = urls.value.filter((kept) => kept !== url);
    // `delete` gives true only for a file uploaded here and not handed over. Any other address
    // just leaves the list and its stored file stays.
    const key = unused.delete(url) && mediaKey(url);
    // Not waited for: the file is already gone from the form, and no message depends on the
    // answer.
    if (key) void socialData.call('POST /social-media/media/delete', { body: { key } });
  }

  // The first video in the list, or undefined; it follows each change of `urls`.
  const video = computed(() => urls.value.find(isVideoUrl));

  return {
    urls,
    thumbnail,
    pending,
    progress,
    video,
    add,
    upload,
    remove,
    nameOf: (url: string) => unused.get(url) ?? mediaName(url),
    /** As a post carries them. From now on a removal must leave their files alone. */
    handOver() {
      // With the map empty, `remove` finds nothing to delete. An empty list is handed over as
      // undefined, and so is a thumbnail whose video has been removed.
      unused.clear();
      return {
        mediaUrls: urls.value.length > 0 ? urls.value : undefined,
        thumbnailUrl: (video.value && thumbnail.value) || undefined,
      };
    },
  };
}

export type Attachments = ReturnType<typeof createAttachments>;
