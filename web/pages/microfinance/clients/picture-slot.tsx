/*
 * Draws one picture of a client with its label, a thumbnail or a placeholder, and the buttons to
 * replace it. It keeps no state: the parent passes the address to show and receives the chosen
 * file, so a new picture appears once the parent passes a new `url`.
 */
import { Camera, Upload } from 'lucide-preact';
import { lang } from '#core/language.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { classNames } from '#ui/class-names.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Thumbnail } from '../files/stored-file.tsx';

/**
 * Functions rather than texts, so a change of language is followed. The keys match the names under
 * which `saveAttachments` collects its results.
 */
export const pictureLabels = {
  photo: () => lang('Passport photo', 'Picha ya pasipoti'),
  front: () => lang('ID, front', 'Kitambulisho, mbele'),
  back: () => lang('ID, back', 'Kitambulisho, nyuma'),
};

interface PictureSlotProps {
  label: string;
  required?: boolean;
  url: string | null | undefined;
  /** Without it the picture is only shown. */
  onFile?: ((file: File) => unknown) | undefined;
  /**
   * Takes effect just together with `onFile`, because the camera button sits inside the same row.
   */
  onCamera?: () => unknown;
}

/** A client's photo, or one side of their identity document. */
export function PictureSlot({ label, required, url, onFile, onCamera }: PictureSlotProps) {
  // The file handler below skips an empty selection, so `onFile` is not called without a file.
  const choose = lang('Choose file', 'Chagua faili');
  return (
    <div class="field" role="group" aria-label={label}>
      <Stack gap="small">
        <span class={classNames('field-label', required && 'is-required')}>{label}</span>
        {url ? (
          <Thumbnail url={url} name={label} size="large" />
        ) : (
          <span class="stored-thumbnail" data-size="large">
            {lang('None yet', 'Bado hakuna')}
          </span>
        )}
        {onFile && (
          <Row gap="tight">
            <ChooseFiles accept="image/*" onFiles={([file]) => file && onFile(file)}>
              {(open) => (
                <Button size="small" icon={Upload} onClick={open}>
                  {choose}
                </Button>
              )}
            </ChooseFiles>
            {onCamera && (
              <IconButton
                icon={Camera}
                size="small"
                variant="secondary"
                label={lang('Take photo', 'Piga picha')}
                onClick={onCamera}
              />
            )}
          </Row>
        )}
      </Stack>
    </div>
  );
}
