/*
 * Lists the attachments of a record in a card, with optional buttons to add and delete. It knows
 * nothing of the attachment type: `describe` turns each one into what the row shows, while `read`,
 * `upload.send` and `remove` do the requests. Uploads and deletions go through `runRequest`, which
 * is given the messages and the source's `reload`, so the list is read again from the source and
 * not edited here.
 */
import { Paperclip, Trash2 } from 'lucide-preact';
import { dotted } from '#core/dotted.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import type { Result } from '#core/requests/request.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { type Action, Menu } from '#ui/actions/menu.tsx';
import { runRequest } from '#ui/actions/run-request.ts';
import { useSingleRun } from '#ui/actions/use-single-run.ts';
import { WORDS } from '#ui/common-words.ts';
import { Badge, type BadgeLook } from '#ui/display/badge.tsx';
import { Card } from '#ui/display/card.tsx';
import { IconBox } from '#ui/display/icon-box.tsx';
import { Item, ItemList } from '#ui/display/item-list.tsx';
import { Text } from '#ui/display/text.tsx';
import { type Loadable, Loaded } from '#ui/feedback/loaded.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import type { OptionalItems } from '#ui/present.ts';

interface AttachmentLook {
  /** The name, unless two files may share one. */
  key?: string;
  /**
   * Shown as the title, named in the delete question, and used for saving when `fileName` is
   * missing or empty.
   */
  name: string;
  /** What it is saved as, where the name is a title. */
  fileName?: string | undefined;
  /** For a file that is not kept here: its address, or an empty text when it cannot be opened at all. */
  elsewhere?: string | undefined;
  badge?: BadgeLook;
  size?: number | undefined;
  /** Beside the size: who added it, and when. */
  detail?: string | undefined;
  /** For a file that this reader may not delete, though others of the list. */
  isKept?: boolean;
  /** Besides opening and deleting, such as publishing it to a client. */
  actions?: OptionalItems<Action>;
}

interface UploadRules {
  /** A reply with a `fileName` tells the name under which the file was kept. */
  send: (file: File) => Promise<Result<{ fileName?: string }>>;
  /**
   * The largest size still accepted: a file of exactly this many bytes is sent.
   */
  maxBytes: number;
  accept?: string;
  multiple?: boolean;
  disabled?: boolean;
  inputId?: string;
}

/**
 * A function and not a constant, so that `lang` is asked at each drawing and not once at import.
 */
function usualWords() {
  return {
    title: lang('Attachments', 'Viambatisho'),
    empty: lang('No attachments yet.', 'Bado hakuna viambatisho.'),
    attach: lang('+ Attach file', '+ Ambatisha faili'),
    tooLarge: (limit: string) => lang(`File too large (max ${limit}).`, `Faili ni kubwa mno (isizidi ${limit}).`),
    attached: (name: string) => lang(`Attached: ${name}`, `Imeambatishwa: ${name}`),
    uploadFailed: lang('Upload failed.', 'Imeshindwa kupakia.'),
    question: (name: string) => lang(`Delete attachment "${name}"?`, `Futa kiambatisho "${name}"?`),
    deleted: lang('Attachment deleted.', 'Kiambatisho kimefutwa.'),
    deleteFailed: lang('Delete failed.', 'Imeshindwa kufuta.'),
  };
}

type Words = ReturnType<typeof usualWords>;

interface AttachmentListProps<Attachment> {
  source: Loadable<readonly Attachment[]>;
  /**
   * Called for each attachment whenever the list is drawn, so it should be quick and free of side
   * effects.
   */
  describe: (attachment: Attachment) => AttachmentLook;
  /** Fetches the bytes, which decide whether the file is shown or saved. */
  read: (attachment: Attachment) => Promise<Result<Blob>>;
  /** Left out, like `remove`, for a reader who may only look. */
  upload?: UploadRules | false;
  remove?: ((attachment: Attachment) => Promise<Result<unknown>>) | false;
  /** In place of the usual words. */
  words?: Partial<Words>;
}

function AttachButton({ rules, words, reload }: { rules: UploadRules; words: Words; reload: () => unknown }) {
  // One run covers the whole batch of chosen files, so the button stays busy until the last of
  // them is done.
  const { running, run } = useSingleRun();

  async function upload(file: File) {
    // Checked before sending, so a file that is too large costs no request. Only this file is
    // passed over; the next one in the batch still gets its turn.
    if (file.size > rules.maxBytes) return toast(words.tooLarge(formatFileSize(rules.maxBytes)), 'error');
    await runRequest({
      request: () => rules.send(file),
      // The message names the file as the reply does, or by its own name when the reply gives
      // none. A file sent as "a.pdf" and kept as "a-2.pdf" is announced as "a-2.pdf".
      success: ({ fileName = file.name }) => words.attached(fileName),
      failure: {
        fallback: words.uploadFailed,
        unreachable: lang('Network error during upload.', 'Hitilafu ya mtandao wakati wa kupakia.'),
      },
      reload: { invalidate: reload },
    });
  }

  async function uploadInTurn(files: File[]) {
    // Waits for each file before starting the next, so uploads never overlap and their messages
    // come in the order of the files.
    for (const file of files) await upload(file);
  }

  return (
    <ChooseFiles
      id={rules.inputId}
      accept={rules.accept}
      multiple={rules.multiple}
      onFiles={(files) => run(() => uploadInTurn(files))}
    >
      {(open) => (
        <Button
          size="small"
          disabled={rules.disabled}
          busy={running}
          busyLabel={lang('Uploading...', 'Inapakia...')}
          onClick={open}
        >
          {words.attach}
        </Button>
      )}
    </ChooseFiles>
  );
}

/** The files of one record: attach, open, delete. */
export function AttachmentList<Attachment>(props: AttachmentListProps<Attachment>) {
  const { source, describe, read, upload, remove } = props;
  // Given words replace the usual ones key by key. Leave a key out to keep its usual word: one set
  // to undefined would overwrite it.
  const words = { ...usualWords(), ...props.words };
  const reload = () => source.reload();

  function row(attachment: Attachment) {
    // `key` falls back to the name, so two files with the same name need keys of their own, or
    // Preact cannot tell their rows apart.
    const { name, key = name, fileName, elsewhere, badge, size, detail, isKept, actions = [] } = describe(attachment);

    async function open() {
      // An address is opened directly, without fetching bytes. An empty text would fall through to
      // `read`, which is why the row below gets no click handler in that case; undefined means the
      // file is kept here and is read.
      if (elsewhere) return void openExternal(elsewhere);
      const file = await read(attachment);
      // `||` lets an empty `fileName` fall back to the name as well.
      if (file.ok) await openUploadedFile(file.data, fileName || name);
      else toast(lang('Could not open the attachment.', 'Imeshindwa kufungua kiambatisho.'), 'error');
    }

    // The request is passed in by the delete button, which is drawn only where `remove` is given
    // and the file is not kept, so neither needs checking again here. The question shows the name,
    // not the key or the saved file name.
    const confirmAndRemove = (request: () => Promise<Result<unknown>>) =>
      runRequest({
        confirm: { message: words.question(name), danger: true },
        request,
        success: words.deleted,
        failure: {
          fallback: words.deleteFailed,
          unreachable: lang('Network error during delete.', 'Hitilafu ya mtandao wakati wa kufuta.'),
        },
        reload: { invalidate: reload },
      });

    return (
      <Item
        key={key}
        title={name}
        detail={
          <>
            {dotted(size !== undefined && formatFileSize(size), detail)}
            {badge && (
              <>
                {' '}
                <Badge tone={badge.tone}>{badge.label}</Badge>
              </>
            )}
          </>
        }
        leading={<IconBox icon={Paperclip} tone="neutral" />}
        onClick={elsewhere === '' ? undefined : open}
        trailing={
          <>
            <Menu size="small" actions={actions} />
            {remove && !isKept && (
              <IconButton
                icon={Trash2}
                size="small"
                label={WORDS.delete()}
                onClick={() => confirmAndRemove(() => remove(attachment))}
              />
            )}
          </>
        }
      />
    );
  }

  // Without `upload` the card has no attach button. The button sits outside `Loaded`, so it does
  // not depend on the list having arrived. A missing list and an empty one both show the words for
  // no attachments.
  return (
    <Card title={words.title} actions={upload && <AttachButton rules={upload} words={words} reload={reload} />}>
      <Loaded
        resource={source}
        loading={<Text tone="neutral">{lang('Loading attachments...', 'Inapakia viambatisho...')}</Text>}
      >
        {(attachments) =>
          attachments?.length ? <ItemList>{attachments.map(row)}</ItemList> : <Text tone="neutral">{words.empty}</Text>
        }
      </Loaded>
    </Card>
  );
}
