/*
 * Edits one blog post in a drawer and saves, publishes or previews it, all through the same
 * request. `pressed` tells the three apart: `saveTo` sets it just before submitting and puts it
 * back to `save` afterwards, while validation, the payload and the step after saving read it. The
 * stored post is then loaded into the open form, and anything typed in the meantime is laid over
 * it. A preview opens the public page last, since it shows what the server has stored.
 */
import { useRef } from 'preact/hooks';
import type { BlogPost } from '#contract/attorneys/website/blog-post.ts';
import { sitePath, slugify } from '#contract/attorneys/website/site.ts';
import { lang } from '#core/language.ts';
import { failureText, mapResult } from '#core/requests/request.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { DateTimeField } from '#ui/form/date-field.tsx';
import { editedRecord } from '#ui/form/edited-record.ts';
import { FormDialog } from '#ui/form/form-dialog.tsx';
import { draftIsKept, FormDraft } from '#ui/form/form-draft.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextAreaField, TextField } from '#ui/form/text-field.tsx';
import { type FormState, useForm } from '#ui/form/use-form.ts';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { vxConfirm } from '#ui/overlay/questions.tsx';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { PictureField } from '../website/picture-field.tsx';
import { previewQuery, publicSite, readPicture, uploadAsset } from '../website/site-data.ts';
import { ArticleEditor } from './article-editor.tsx';
import { postStatuses } from './blog-data.ts';
import { draftFromPost, payloadFromDraft, type PostDraft } from './post-draft.ts';
import './composer.css';

/**
 * Before its first save a post has no id to attach a cover to, so the picture is uploaded as a
 * general asset. The id comes from the form and not from the post that was opened, so a new post
 * changes to its own cover route once it has been saved.
 */
async function uploadCover(postId: string, file: File) {
  if (!postId) return uploadAsset(file);
  const picture = await readPicture(file);
  // A picture that could not be read ends here, and its failure goes back to the field unchanged.
  if (!picture.ok) return picture;
  const stored = await firm.call('POST /attorneys/blog-posts/:postId/cover', {
    params: { postId },
    body: picture.data,
  });
  // Reduces the answer to the bare address, which is also what `uploadAsset` yields.
  return mapResult(stored, ({ coverImageUrl = '' }) => coverImageUrl);
}

async function showPreview({ slug = '' }: BlogPost): Promise<void> {
  // The site is read again because both its address and the preview query are taken from it.
  const read = await publicSite.reload({ quietly: true });
  const site = read.ok ? read.data.site : undefined;
  // Two cases end in the warning: a failed read, which shows its own failure text, and a site that
  // has no address yet.
  if (site?.slug)
    openAnsweredPage(`${location.origin}${sitePath(site.slug)}blog/${encodeURIComponent(slug)}?${previewQuery(site)}`);
  else
    toast(
      read.ok ? lang('Give the website an address first', 'Weka anwani ya tovuti kwanza') : failureText(read),
      'warning',
    );
}

/**
 * The publishing time is shown only for the `scheduled` status. Changing the status hides the
 * field but keeps its value in the draft, and `payloadFromDraft` then leaves it out. The
 * placeholder of the web address shows what is sent when that field stays empty.
 */
function Details({ form: { fields } }: { form: FormState<PostDraft> }) {
  const excerpt = lang('Excerpt', 'Muhtasari');
  return (
    <>
      <TextAreaField rows={2} field={fields.excerpt} label={excerpt} />
      <TextAreaField rows={2} field={fields.excerptSw} label={`${excerpt} (SW)`} />
      <FieldSet legend={lang('Publishing', 'Uchapishaji')}>
        <SelectField field={fields.status} label={WORDS.status()} options={postStatuses.options()} />
        {fields.status.value === 'scheduled' && (
          <DateTimeField field={fields.scheduledAt} label={lang('Publish at', 'Chapisha saa')} />
        )}
        <TextField
          field={fields.slug}
          label={lang('Web address', 'Anwani ya mtandao')}
          placeholder={slugify(fields.title.value)}
        />
        <TextField field={fields.authorName} label={lang('Author', 'Mwandishi')} />
        <TextField field={fields.category} label={WORDS.category()} />
        <TextField field={fields.tags} label={lang('Tags, with commas', 'Lebo, kwa koma')} />
        <PictureField
          label={lang('Cover', 'Picha ya jalada')}
          value={fields.coverImageUrl.value}
          onChange={(address) => (fields.coverImageUrl.value = address)}
          upload={(file) => uploadCover(fields.postId.value, file)}
          success={lang('Cover uploaded', 'Picha ya jalada imepakiwa')}
        />
      </FieldSet>
      <FieldSet legend={lang('Search engines', 'Injini za utafutaji')}>
        <TextField field={fields.seoTitle} label={lang('SEO title', 'Kichwa cha SEO')} />
        <TextField field={fields.seoDescription} label={lang('SEO description', 'Maelezo ya SEO')} />
      </FieldSet>
    </>
  );
}

function Composer({ post, withAi }: { post: BlogPost | undefined; withAi: boolean }) {
  // A ref, because the callbacks below need the current value at once and nothing on screen
  // depends on it.
  const pressed = useRef<'save' | 'publish' | 'preview'>('save');
  const form = useForm<PostDraft, BlogPost>({
    initial: draftFromPost(post),
    record: editedRecord(() => firm.rows('GET /attorneys/blog-posts', 'posts?'), 'postId', post, draftFromPost),
    // Only a plain save insists on the time. Publishing sends the status `published`, for which a
    // time has no meaning.
    validate: ({ status, scheduledAt }) => ({
      scheduledAt:
        pressed.current === 'save' &&
        status === 'scheduled' &&
        !scheduledAt &&
        lang('Pick a schedule time', 'Chagua muda wa kuchapisha'),
    }),
    choice: () => pressed.current === 'publish',
    staysOpen: true,
    // Publishing overrides the status in the payload alone, so the form keeps the old one if the
    // request fails. A draft that has an id is sent as an update.
    submit: (draft) =>
      firm.call('POST /attorneys/blog-posts', {
        body: payloadFromDraft(draft, pressed.current === 'publish' ? 'published' : undefined),
        updates: !!draft.postId,
      }),
    onSaved(saved, sent) {
      const stored = draftFromPost(saved);
      // Has to be read before the reset, which replaces the form's values.
      const typedMeanwhile = form.values;
      form.reset(stored);
      // Another object than the one sent means that something was typed during the save, so those
      // values are put back. The id and the status still come from the server: without the id the
      // next save would create a second post, and with the old status it could turn a post
      // published just now back into a draft.
      if (typedMeanwhile !== sent) form.set({ ...typedMeanwhile, postId: stored.postId, status: stored.status });
      if (pressed.current === 'preview') void showPreview(saved);
      else toast(lang('Post saved', 'Makala imehifadhiwa'));
    },
    failure: firmFailure(),
  });

  async function saveTo(purpose: 'publish' | 'preview') {
    // A preview shows what is stored, so it first saves.
    const goesLive = purpose === 'preview' && form.values.status === 'published' && form.dirty.value;
    const question = lang(
      'A preview saves your changes, and this article is published. Continue?',
      'Kutazama huhifadhi mabadiliko yako, na makala hii imechapishwa. Endelea?',
    );
    // The question comes up only when a preview would put unsaved changes on a published article.
    // Declining leaves `pressed` untouched.
    if (goesLive && !(await vxConfirm(question))) return;
    pressed.current = purpose;
    // `finally` also covers a failed submit; otherwise the next plain save would still count as
    // publishing or previewing.
    await form.submit().finally(() => (pressed.current = 'save'));
  }

  const title = lang('Title', 'Kichwa');
  const footer = (
    <>
      <Button onClick={() => saveTo('preview')}>{lang('Preview', 'Tazama')}</Button>
      <Button onClick={() => saveTo('publish')}>{lang('Publish', 'Chapisha')}</Button>
    </>
  );
  // The title follows the id in the form and changes to “Edit post” after the first save. The name
  // of the kept draft follows the post that was opened instead, so it stays the same as long as
  // the dialog is open.
  return (
    <FormDialog
      drawer
      size="wide"
      form={form}
      footer={footer}
      discardMessage={draftIsKept()}
      title={form.fields.postId.value ? lang('Edit post', 'Hariri makala') : lang('New post', 'Makala mpya')}
    >
      <FormDraft form={form} name={`article:${post?.postId ?? ''}`} />
      <TextField field={form.fields.title} label={title} required={lang('Title is required', 'Kichwa kinahitajika')} />
      <TextField field={form.fields.titleSw} label={`${title} (SW)`} />
      <ArticleEditor form={form} withAi={withAi} />
      <Details form={form} />
    </FormDialog>
  );
}

export const openComposer = (post: BlogPost | undefined, withAi: boolean) =>
  openDialog(() => <Composer post={post} withAi={withAi} />);
