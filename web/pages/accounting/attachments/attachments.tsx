import { useSignal } from '@preact/signals';
import { Paperclip, Trash2 } from 'lucide-preact';
import type { TargetedEvent } from 'preact';
import { useRef } from 'preact/hooks';
import { failureWording } from '#core/failure-wording.ts';
import { formatFileSize } from '#core/files/file-size.ts';
import { openUploadedFile } from '#core/files/open-uploaded-file.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/request.ts';
import { useResource } from '#core/resource.ts';
import { Button, IconButton } from '#ui/button.tsx';
import { Card } from '#ui/card.tsx';
import { IconBox } from '#ui/icon-box.tsx';
import { Item, ItemList } from '#ui/item-list.tsx';
import { Loaded } from '#ui/loaded.tsx';
import { runRequest } from '#ui/run-request.ts';
import { Text } from '#ui/text.tsx';
import { toast } from '#ui/toast.tsx';
import {
  deleteAttachment,
  fetchAttachmentFile,
  fetchAttachments,
  MAX_ATTACHMENT_BYTES,
  uploadAttachment,
} from './attachment-requests.ts';

async function openAttachment(invoiceId: string, fileName: string) {
  const file = await fetchAttachmentFile(invoiceId, fileName);
  if (file.ok) await openUploadedFile(file.data, fileName);
  else toast(lang('Could not open the attachment.', 'Imeshindwa kufungua kiambatisho.'), 'error');
}

/** Receipts and supporting files of a stored document. Without an id there is nothing to attach them to yet. */
export function Attachments({ invoiceId = '' }: { invoiceId?: string | undefined }) {
  const attachments = useResource(async () => (invoiceId ? fetchAttachments(invoiceId) : succeed([])), [invoiceId]);
  const chooser = useRef<HTMLInputElement>(null);
  const isUploading = useSignal(false);

  async function upload({ currentTarget }: TargetedEvent<HTMLInputElement>) {
    const file = currentTarget.files?.[0];
    // Emptied, so that choosing the same file again counts as a change.
    currentTarget.value = '';
    if (!file) return;
    if (file.size > MAX_ATTACHMENT_BYTES)
      return toast(lang('File too large (max 10 MB).', 'Faili ni kubwa mno (isizidi MB 10).'), 'error');
    isUploading.value = true;
    await runRequest({
      request: () => uploadAttachment(invoiceId, file),
      success: ({ fileName = file.name }) => lang(`Attached: ${fileName}`, `Imeambatishwa: ${fileName}`),
      failure: failureWording(
        lang('Upload failed.', 'Imeshindwa kupakia.'),
        lang('Network error during upload.', 'Hitilafu ya mtandao wakati wa kupakia.'),
      ),
      reload: attachments,
    });
    isUploading.value = false;
  }

  const remove = (fileName: string) =>
    runRequest({
      confirm: { message: lang(`Delete attachment "${fileName}"?`, `Futa kiambatisho "${fileName}"?`), danger: true },
      request: () => deleteAttachment(invoiceId, fileName),
      success: lang('Attachment deleted.', 'Kiambatisho kimefutwa.'),
      failure: failureWording(
        lang('Delete failed.', 'Imeshindwa kufuta.'),
        lang('Network error during delete.', 'Hitilafu ya mtandao wakati wa kufuta.'),
      ),
      reload: attachments,
    });

  const hint = invoiceId
    ? lang(
        'Receipts or supporting documents, up to 10 MB each.',
        'Risiti au nyaraka za ushahidi, kila moja hadi MB 10.',
      )
    : lang(
        'Save the invoice first to attach receipts or supporting documents.',
        'Hifadhi ankara kwanza ili kuambatisha risiti au nyaraka za ushahidi.',
      );

  return (
    <Card
      title={lang('Attachments', 'Viambatisho')}
      actions={
        <Button
          size="small"
          disabled={!invoiceId}
          busy={isUploading.value}
          busyLabel={lang('Uploading...', 'Inapakia...')}
          onClick={() => chooser.current?.click()}
        >
          {lang('+ Attach file', '+ Ambatisha faili')}
        </Button>
      }
    >
      <input ref={chooser} id="inv_attachInput" type="file" hidden onChange={(event) => void upload(event)} />
      <Loaded
        resource={attachments}
        loading={<Text tone="neutral">{lang('Loading attachments...', 'Inapakia viambatisho...')}</Text>}
      >
        {(files) =>
          files.length === 0 ? (
            <Text tone="neutral">{hint}</Text>
          ) : (
            <ItemList>
              {files.map(({ fileName, size }) => (
                <Item
                  key={fileName}
                  title={fileName}
                  detail={formatFileSize(size)}
                  leading={<IconBox icon={Paperclip} tone="neutral" />}
                  onClick={() => openAttachment(invoiceId, fileName)}
                  trailing={
                    <IconButton
                      icon={Trash2}
                      size="small"
                      label={lang('Delete', 'Futa')}
                      onClick={() => remove(fileName)}
                    />
                  }
                />
              ))}
            </ItemList>
          )
        }
      </Loaded>
    </Card>
  );
}
