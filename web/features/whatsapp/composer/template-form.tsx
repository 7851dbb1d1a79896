/*
 * Offers the templates that may be sent and shows inputs for the blanks of the chosen one, all of
 * it bound to the draft fields that the caller owns. A choice goes out through `onChoose` and
 * comes back as `fields.template`, so the caller has to store it before any blanks appear. Blanks
 * of the body sit inside its text, the others in labelled rows below, and all of them write to the
 * one record `fields.blanks` under the key that `blankKey` gives. The audience decides whether a
 * blank may hold a merge token in place of typed words.
 */
import { needsMedia, splitAtPlaceholders, type TemplateShape } from '#contract/social-media/whatsapp-template.ts';
import { inWords } from '#contract/wording.ts';
import { lang } from '#core/language.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import type { Field, Fields } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { HeaderMediaField } from '../header-media.tsx';
import type { useTemplates } from '../sender-lines.ts';
import {
  blankKey,
  blanksOf,
  type BlankValues,
  isMergeToken,
  mergeChoices,
  type MessageDraft,
} from './template-blanks.ts';
import '#features/message-preview.css';

interface BlankProps {
  field: Field<BlankValues>;
  name: string;
  /** A blank within the text has none. */
  label?: string;
  /** May be filled from each person's own details. */
  merges: boolean;
}

/**
 * The text box and the select edit the same value. Once a merge token is chosen the text box
 * disappears and the select takes over its label; the select shows an empty choice while the value
 * is typed text.
 */
function BlankInput({ field, name, label, merges }: BlankProps) {
  const value = field.value[name] ?? '';
  const isMerged = merges && isMergeToken(value);
  // Writes a new record instead of changing the old one, so the field sees a new value and the
  // other blanks keep theirs.
  const write = (next: string) => (field.value = { ...field.value, [name]: next });
  return (
    <>
      {!isMerged && (
        <TextField
          label={label}
          aria-label={label ?? lang('Fill this in', 'Jaza hapa')}
          placeholder={lang('Type here', 'Andika hapa')}
          value={value}
          onChange={write}
        />
      )}
      {merges && (
        <SelectField
          label={isMerged ? label : undefined}
          aria-label={label ? lang(`Fill ${label}`, `Jaza ${label}`) : lang('Fill this blank', 'Jaza nafasi hii')}
          options={mergeChoices()}
          value={isMerged ? value : ''}
          onChange={write}
        />
      )}
    </>
  );
}

/**
 * The parent keys this by the template's position in the list. Another choice therefore mounts it
 * anew, and an upload still running for the former header is dropped. Of the blanks outside the
 * body only those of kind `header` may merge; the rest are typed even for groups.
 */
function TemplateBlanks({ template, fields }: { template: TemplateShape; fields: Fields<MessageDraft> }) {
  const merges = fields.audience.value === 'groups';
  return (
    <>
      {needsMedia(template.headerFormat) && <HeaderMediaField format={template.headerFormat} field={fields.media} />}
      <div class="message-preview">
        {splitAtPlaceholders(template.bodyText).map((piece) =>
          typeof piece === 'string' ? (
            piece
          ) : (
            <div class="message-blank">
              <BlankInput field={fields.blanks} name={blankKey({ kind: 'body', number: piece })} merges={merges} />
            </div>
          ),
        )}
      </div>
      {blanksOf(template)
        .filter(({ kind }) => kind !== 'body')
        .map((blank) => (
          <Row key={blankKey(blank)} align="end">
            <BlankInput
              field={fields.blanks}
              name={blankKey(blank)}
              label={blank.label}
              merges={merges && blank.kind === 'header'}
            />
          </Row>
        ))}
    </>
  );
}

interface TemplateFormProps {
  templates: ReturnType<typeof useTemplates>;
  fields: Fields<MessageDraft>;
  onChoose: (template: TemplateShape) => void;
}

/** Picks an approved template and fills its blanks. */
export function TemplateForm({ templates, fields, onChoose }: TemplateFormProps) {
  const chosen = fields.template.value;
  return (
    <Loaded resource={templates} loading={lang('Loading templates…', 'Inapakia violezo…')}>
      {(offered) => (
        <>
          <SelectField
            wide
            search
            label={lang('Template', 'Kiolezo')}
            placeholder={
              offered.length > 0
                ? lang('Choose a template', 'Chagua kiolezo')
                : lang('No approved templates on this number', 'Namba hii haina violezo vilivyoidhinishwa')
            }
            options={offered.map(({ name, language }, index) => ({
              value: String(index),
              label: inWords(name),
              aside: language,
              keywords: `${name} ${language}`,
            }))}
            value={chosen ? String(offered.indexOf(chosen)) : ''}
            onChange={(position: string) => {
              // An empty position parses to NaN and finds no template, so clearing the select
              // leaves the draft as it was.
              const template = offered[Number.parseInt(position)];
              if (template) onChoose(template);
            }}
          />
          {chosen && <TemplateBlanks key={offered.indexOf(chosen)} template={chosen} fields={fields} />}
        </>
      )}
    </Loaded>
  );
}
