/*
 * Draws the attachments of a post being written: the files so far, the bar of the running upload
 * and the buttons to add more. It keeps no state of its own. The signals in `Attachments` are read
 * while rendering, and each press goes back to its functions, whose changes then redraw the field.
 */
import { ImagePlus, Upload } from 'lucide-preact';
import type { ComponentChildren } from 'preact';
import { wholePercentOf } from '#contract/numbers.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Progress } from '#ui/feedback/progress.tsx';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { MediaTile } from '#widgets/media-view.tsx';
import { MediaStrip } from '../media/media-strip.tsx';
import { type Attachments, MEGABYTE } from './attachments.ts';

function UploadBar({ progress }: Pick<Attachments, 'progress'>) {
  // Progress is set only while a file is on its way, so the bar goes by itself.
  if (!progress.value) return null;
  const { name, sent, total } = progress.value;
  // Counts in units of 1024 × 1024 bytes with one decimal: 1,572,864 bytes read as 1.5.
  const megabytes = (bytes: number) => (bytes / MEGABYTE).toFixed(1);
  return (
    <Progress
      label={name}
      value={sent}
      max={total}
      detail={`${wholePercentOf(sent, total)}% · ${megabytes(sent)} / ${megabytes(total)} MB`}
    />
  );
}

function Thumbnail({ attachments: { thumbnail, upload } }: { attachments: Attachments }) {
  // An empty string means no thumbnail. The add button shows only then, so a thumbnail is replaced
  // by removing it first.
  if (!thumbnail.value) {
    return (
      <ChooseFiles accept="image/*" onFiles={(files) => upload(files, 'thumbnail')}>
        {(open) => (
          <Button size="small" icon={ImagePlus} onClick={open}>
            {lang('Add thumbnail', 'Weka jalada')}
          </Button>
        )}
      </ChooseFiles>
    );
  }
  return (
    <>
      <span class="post-thumbnail">
        <MediaTile url={thumbnail.value} label={lang('Video thumbnail', 'Jalada la video')} />
      </span>
      <Button size="small" onClick={() => (thumbnail.value = '')}>
        {lang('Remove thumbnail', 'Ondoa jalada')}
      </Button>
    </>
  );
}

/** `children` are further ways to attach, beside the upload. */
export function AttachmentsField({ attachments, children }: { attachments: Attachments; children: ComponentChildren }) {
  // `nameOf` and `remove` can be passed on bare because they are closures and do not use `this`.
  // The thumbnail part shows only while a video is among the files.
  return (
    <Stack gap="small">
      <MediaStrip urls={attachments.urls.value} nameOf={attachments.nameOf} onRemove={attachments.remove} />
      <UploadBar progress={attachments.progress} />
      <Row>
        <ChooseFiles multiple accept="image/*,video/*" onFiles={(files) => attachments.upload(files)}>
          {(open) => (
            <Button size="small" icon={Upload} onClick={open}>
              {lang('Upload media', 'Pakia picha au video')}
            </Button>
          )}
        </ChooseFiles>
        {children}
        {attachments.video.value && <Thumbnail attachments={attachments} />}
      </Row>
    </Stack>
  );
}
