/*
 * Draws the wizard step where the job is described: a rich text, two bullet lists and a featured
 * picture. DescriptionStep splits the posting into fields and gives each to its control, while the
 * picture arrives as a field of its own. Every edit writes a new value to its field, and nothing
 * is uploaded here: a chosen picture waits in the draft with a temporary preview address.
 */
import { Plus, Trash2, X } from 'lucide-preact';
import { useLayoutEffect, useRef, useState } from 'preact/hooks';
import { MEGABYTE } from '#core/files/file-size.ts';
import { lang } from '#core/language.ts';
import { sanitizeHtml } from '#features/job-posting/sanitise-description.ts';
import { Button, IconButton } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { fieldsOf, type Field } from '#ui/form/field.ts';
import { DropZone } from '#ui/form/files/drop-zone.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { ArticleField } from '#ui/form/rich-text/article-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Grid, Row, Stack } from '#ui/screen/layout.tsx';
import type { JobDraft } from './job-draft.ts';

const PICTURE_TYPES = ['image/png', 'image/jpeg', 'image/jpg', 'image/webp'];
const MAX_PICTURE_BYTES = 10 * MEGABYTE;

/**
 * Edits a list of strings, one input per line. An empty list is shown as one blank line without
 * writing to the field, so there is always somewhere to type, even after the last line is removed.
 * Blank lines may stay in the draft, because postingBody filters them out.
 */
function BulletLines({ legend, field }: { legend: string; field: Field<string[]> }) {
  const lines = field.value.length > 0 ? field.value : [''];
  // The position is wrapped in an object so that each addition is a new value. Adding at 1,
  // removing that line and adding at 1 again would leave a bare number unchanged, and the focus
  // effect would not run.
  const [added, setAdded] = useState<{ position: number }>();
  const addedInput = useRef<HTMLInputElement>(null);
  // Runs after the new input is in the page and its ref is set. At first nothing was added, the
  // ref is empty and the focus stays where it is.
  useLayoutEffect(() => addedInput.current?.focus(), [added]);

  // Inserts a blank line and marks it for focus. Enter on the first line of ['a', 'b'] calls this
  // with 1 and gives ['a', '', 'b'], with the cursor in the middle line; the button passes
  // lines.length to append.
  function addAt(position: number) {
    field.value = lines.toSpliced(position, 0, '');
    setAdded({ position });
  }

  return (
    <FieldSet legend={legend} columns={1}>
      <Stack gap="small">
        {lines.map((line, position) => (
          <div class="bullet-line">
            <TextField
              aria-label={`${legend} ${position + 1}`}
              prefix="•"
              placeholder={lang('Type and press Enter…', 'Andika kisha bonyeza Enter…')}
              inputRef={position === added?.position ? addedInput : undefined}
              value={line}
              onChange={(text) => (field.value = lines.with(position, text))}
              onKeyDown={({ key }) => key === 'Enter' && addAt(position + 1)}
            />
            <IconButton
              icon={X}
              size="small"
              label={WORDS.remove()}
              onClick={() => (field.value = lines.toSpliced(position, 1))}
            />
          </div>
        ))}
        <Row>
          <Button variant="ghost" size="small" icon={Plus} onClick={() => addAt(lines.length)}>
            {lang('Add line', 'Ongeza mstari')}
          </Button>
        </Row>
      </Stack>
    </FieldSet>
  );
}

/**
 * Returns the message to show, or undefined when the picture may be used. A file whose type the
 * browser cannot tell has an empty type and is refused. A size of exactly MAX_PICTURE_BYTES still
 * passes.
 */
function pictureRefusal({ type, size }: File): string | undefined {
  if (!PICTURE_TYPES.includes(type.toLowerCase())) {
    return lang('Choose a PNG, JPG or WebP image', 'Chagua picha ya PNG, JPG au WebP');
  }
  return size > MAX_PICTURE_BYTES ? lang('Image too large (max 10MB)', 'Picha ni kubwa mno (mwisho 10MB)') : undefined;
}

function FeaturedPicture({ field }: { field: Field<JobDraft['picture']> }) {
  const { url, pending } = field.value;
  // A waiting picture is shown ahead of the stored one.
  const shown = pending?.previewUrl ?? url;

  // Serves both choosing and removing: without a file it clears the picture. A refused file
  // returns before anything changes, so the present picture stays.
  function replace(file?: File) {
    const refusal = file && pictureRefusal(file);
    if (refusal) return toast(refusal, 'error');
    // An object URL keeps its file in memory until it is revoked, so the old preview is released
    // before its address is lost.
    if (pending) URL.revokeObjectURL(pending.previewUrl);
    // The stored url is dropped as soon as another picture is chosen. Removing that choice later
    // therefore leaves the job with no picture and does not bring the stored one back.
    field.value = { url: '', pending: file && { file, previewUrl: URL.createObjectURL(file) } };
  }

  return (
    <FieldSet legend={lang('Featured image', 'Picha kuu')} columns={1}>
      {shown && (
        <Row align="end">
          <img class="wizard-picture" src={shown} alt="" />
          <Button size="small" icon={Trash2} onClick={() => replace()}>
            {lang('Remove image', 'Ondoa picha')}
          </Button>
        </Row>
      )}
      <DropZone
        accept={PICTURE_TYPES.join(',')}
        note={lang('PNG, JPG or WebP, up to 10 MB', 'PNG, JPG au WebP, hadi MB 10')}
        onFiles={([file]) => replace(file)}
      />
    </FieldSet>
  );
}

export function DescriptionStep(props: { draft: Field<JobDraft['posting']>; picture: Field<JobDraft['picture']> }) {
  const fields = fieldsOf(props.draft);
  return (
    <>
      <ArticleField
        id="wz-desc"
        class="wizard-description"
        label={lang('About the role', 'Kuhusu kazi hii')}
        placeholder={lang('Role summary, responsibilities…', 'Muhtasari wa kazi, majukumu…')}
        sanitise={sanitizeHtml}
        field={fields.descriptionHtml}
      />
      <Grid align="start">
        <div>
          <BulletLines legend={lang('Requirements', 'Sifa zinazohitajika')} field={fields.requirements} />
        </div>
        <div>
          <BulletLines legend={lang('Benefits', 'Marupurupu')} field={fields.benefits} />
        </div>
      </Grid>
      <FeaturedPicture field={props.picture} />
    </>
  );
}
