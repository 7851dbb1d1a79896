/*
 * Shows the cards for a document template's signature and company seal, with upload, preview and
 * removal. Both are one shared card that reads and writes a different field of the template entry
 * through the editor. An upload changes the form and submits it at once, while removing a picture
 * or typing the signature name changes just the form. The template's display options decide which
 * of the two cards appear.
 */
import type { ComponentChildren } from 'preact';
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { safeImageUrl } from '#documents/letterhead/safe-image-url.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { ACCEPT_MIME, readTransparentImage, TransparencyHint } from '#widgets/transparent-image/transparent-image.tsx';
import { datedPictureNote } from '../seal/dated-picture-note.ts';
import { type Artwork, withoutArtwork } from './template-entries.ts';
import type { TemplateEditor } from './use-template-editor.ts';

const LARGEST_ARTWORK = 2 * MEGABYTE;

interface ArtworkCardProps {
  editor: TemplateEditor;
  /**
   * Names the entry field that holds the picture, sealImageUrl for example. Preview, upload and
   * removal all use it, so one card never touches the other's picture.
   */
  artwork: Artwork;
  title: string;
  placeholder: string;
  /** Shown while the template has no picture of its own. */
  fallback?: string | undefined;
  children?: ComponentChildren;
}

function ArtworkCard({
  editor: { form, entry, change },
  artwork,
  title,
  placeholder,
  fallback,
  children,
}: ArtworkCardProps) {
  // Kept apart from the fallback, because just an own picture can be removed.
  const own = entry[artwork];
  // The address is filtered after the choice is made. If an own picture is rejected, the
  // placeholder shows and not the fallback.
  const shown = safeImageUrl(own || fallback);

  // Saved at once, so that documents made by the server carry the new picture too.
  async function upload([file]: File[]) {
    if (file && file.size > LARGEST_ARTWORK)
      return toast(lang('File must be under 2MB.', 'Faili lazima liwe chini ya 2MB.'), 'error');
    // A missing file is passed on as well, so the reader has to cope with undefined. Unlike the
    // file, its result is what goes into the template; without one, nothing changes.
    const picture = await readTransparentImage(file, title);
    if (!picture) return;
    change({ [artwork]: picture });
    // The change has to come first, since submit takes no arguments and works from the form. Other
    // unsaved edits in this form go out with it.
    await form.submit();
  }

  // Without an own picture this value is empty and no button is drawn, so a seal taken from the
  // company settings cannot be removed here. Removal rewrites perDoc in the form and waits for the
  // normal save.
  const clear = own && (
    <Button
      size="small"
      variant="ghost"
      onClick={() => form.set({ perDoc: withoutArtwork(form.values.perDoc, artwork, own) })}
    >
      {WORDS.remove()}
    </Button>
  );
  return (
    <Card title={title} actions={clear}>
      {children}
      {shown ? <img class="template-artwork" src={shown} alt={title} /> : <Text tone="neutral">{placeholder}</Text>}
      <DropZone
        accept={ACCEPT_MIME}
        note={lang('PNG or WebP, up to 2 MB', 'PNG au WebP, hadi MB 2')}
        onFiles={(files) => void upload(files)}
      />
      <TransparencyHint />
    </Card>
  );
}

/**
 * The editor is spread as props and handed on whole to both cards. Just the seal has a fallback,
 * from the company settings, and its note about dates appears only when the template has a seal of
 * its own.
 */
export function ArtworkCards(editor: TemplateEditor) {
  const { form, type, entry, change, settings } = editor;
  // The name as typed: the filled-in entry would put an inherited name back as soon as the field is emptied.
  const name = form.values.perDoc[type]?.signatureName ?? entry.signatureName;
  return (
    <>
      {entry.displayOptions.showSignature && (
        <ArtworkCard
          editor={editor}
          artwork="signatureImageUrl"
          title={lang('Authorized signature', 'Sahihi iliyoidhinishwa')}
          placeholder={lang('No file', 'Hakuna faili')}
        >
          <TextField
            id="tpl-signature-name"
            label={lang('Name under the signature', 'Jina chini ya sahihi')}
            placeholder={entry.signatureName}
            value={name}
            onChange={(signatureName) => change({ signatureName })}
          />
        </ArtworkCard>
      )}
      {entry.displayOptions.showSeal && (
        <ArtworkCard
          editor={editor}
          artwork="sealImageUrl"
          title={lang('Company seal', 'Muhuri wa kampuni')}
          placeholder={lang('No seal', 'Hakuna muhuri')}
          fallback={settings.sealImageUrl}
        >
          {entry.sealImageUrl && <Text tone="neutral">{datedPictureNote()}</Text>}
        </ArtworkCard>
      )}
    </>
  );
}
