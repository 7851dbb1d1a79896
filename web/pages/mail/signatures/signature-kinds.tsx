/*
 * Offers three ways to fill in a signature: formatted text, a template with personal details and
 * colours, or a picture. Each form writes straight into the `BuilderValues` fields it is handed,
 * so a choice made in one is there for whatever else reads those fields. Saving is left to the
 * owner of the fields.
 */
import { Image, Link, Underline } from 'lucide-preact';
import { useMemo, useState } from 'preact/hooks';
import type { SignatureTemplate } from '#contract/mail/signature.ts';
import { lang } from '#core/language.ts';
import { sanitizeDraftHtml } from '#core/outside-text/sanitise-mail.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Notice } from '#ui/feedback/notice.tsx';
import { ColourField } from '#ui/form/colour/colour-field.tsx';
import { type Fields, fieldsOf } from '#ui/form/field.ts';
import { ChooseFiles } from '#ui/form/files/choose-files.tsx';
import { FormGrid } from '#ui/form/form-layout.tsx';
import { RichTextField } from '#ui/form/rich-text/rich-text-field.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { askForLink, linkLabel, pickImage, PICTURE_TYPES, SIGNATURE_PICTURE } from '../compose/pictures-and-links.ts';
import { applySigTextFamily, type BuilderValues } from './signature-design.ts';

interface KindProps {
  fields: Fields<BuilderValues>;
}

/**
 * Looked up by template id. An id that is not listed here shows the template's own name in Swahili
 * too.
 */
const SWAHILI_TEMPLATE_NAMES = new Map(
  Object.entries({ classic: 'Kawaida', stripe: 'Mstari', banner: 'Bango', compact: 'Fupi' }),
);

export function PlainKind({ fields }: KindProps) {
  const tools = [
    { icon: Underline, label: lang('Underline', 'Pigia mstari'), command: 'underline' },
    { icon: Link, label: linkLabel(), command: 'createLink', argument: askForLink },
  ];
  return (
    <RichTextField
      id="sigPlain"
      label={lang('Signature text', 'Maandishi ya sahihi')}
      field={fields.plainHtml}
      sanitise={sanitizeDraftHtml}
      tools={tools}
    />
  );
}

export function TemplateKind({ fields, templates }: KindProps & { templates: SignatureTemplate[] }) {
  // The inner fields are made once per mount and keep their identity from one render to the next.
  // The parent must therefore pass the same `fields` for as long as this form is mounted.
  const person = useMemo(() => fieldsOf(fields.person), []);
  const colours = useMemo(() => fieldsOf(fields.colors), []);
  // With id `stripe` the Swahili label is "Mstari". A template without a name shows its id.
  const options = templates.map(({ id, name = id }) => ({
    value: id,
    label: lang(name, SWAHILI_TEMPLATE_NAMES.get(id) ?? name),
  }));
  // Changing the name colour recomputes the text and disclaimer shades from it. A text colour
  // picked earlier is replaced, and one picked afterwards stays until the name colour changes
  // again. The handler reads `fields.colors`, so the new heading has to be there by the time it
  // runs.
  return (
    <>
      <FormGrid>
        <SelectField label={lang('Layout', 'Mpangilio')} options={options} field={fields.templateId} />
        <TextField id="sigFullName" label={lang('Full name', 'Jina kamili')} field={person.fullName} />
        <TextField id="sigTitle" label={lang('Job title', 'Cheo')} field={person.title} />
        <TextField id="sigCompany" label={lang('Company', 'Kampuni')} field={person.company} />
        <TextField id="sigPhone" type="tel" label={WORDS.phone()} field={person.phone} />
        <TextField id="sigEmail" label={WORDS.email()} field={person.email} />
        <TextField id="sigWebsite" label={lang('Website', 'Tovuti')} field={person.website} />
        <TextField id="sigExtraLine" label={lang('Extra line', 'Mstari wa ziada')} field={person.extraLine} />
      </FormGrid>
      <FormGrid columns={3}>
        <ColourField label={lang('Accent colour', 'Rangi kuu')} field={colours.accent} />
        <ColourField
          label={lang('Name colour', 'Rangi ya jina')}
          field={colours.heading}
          onChange={() => (fields.colors.value = applySigTextFamily(fields.colors.value))}
        />
        <ColourField label={lang('Text colour', 'Rangi ya maandishi')} field={colours.body} />
      </FormGrid>
    </>
  );
}

export function PictureKind({ fields }: KindProps) {
  const [problem, setProblem] = useState('');
  async function take(file: File) {
    const picture = await pickImage(file, SIGNATURE_PICTURE);
    // A good picture clears the message of an earlier failed try.
    setProblem('problem' in picture ? picture.problem : '');
    // After a failure the picture chosen before stays in the field.
    if ('html' in picture) fields.imageHtml.value = picture.html;
  }
  // One file is used, the first. An empty choice is ignored.
  return (
    <>
      <ChooseFiles id="sigBuilderImage" accept={PICTURE_TYPES} onFiles={([file]) => file && take(file)}>
        {(open) => (
          <Button icon={Image} onClick={open}>
            {lang('Choose a picture', 'Chagua picha')}
          </Button>
        )}
      </ChooseFiles>
      {problem && <Notice tone="danger">{problem}</Notice>}
    </>
  );
}
