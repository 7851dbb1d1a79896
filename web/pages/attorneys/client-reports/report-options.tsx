/*
 * Defines the choices a client report is made with and draws the form fields that edit them. The
 * caller owns the field state and passes it in, so nothing is stored here. Two flags decide which
 * fields appear.
 */
import { lang } from '#core/language.ts';
import { DateField } from '#ui/form/date-field.tsx';
import type { Fields } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { reportLanguages } from './report-terms.ts';

export interface ReportOptions {
  startAt: string;
  endAt: string;
  language: 'en' | 'sw';
  polish: boolean;
}

/**
 * The dates start empty because their fields appear for a custom period alone, where both must be
 * filled in.
 */
export const USUAL_OPTIONS: ReportOptions = { startAt: '', endAt: '', language: 'en', polish: true };

interface Props {
  fields: Fields<ReportOptions>;
  isCustom: boolean;
  /** A ready file has no wording to polish. */
  isAttached?: boolean;
}

/**
 * With isCustom false and isAttached true, the language is the one field left.
 */
export function ReportOptionFields({ fields, isCustom, isAttached }: Props) {
  const required = lang('Choose the start and end dates', 'Chagua tarehe ya kuanza na ya mwisho');
  return (
    <>
      <SelectField field={fields.language} label={lang('Language', 'Lugha')} options={reportLanguages.options()} />
      {isCustom && <DateField required={required} field={fields.startAt} label={lang('From', 'Kuanzia')} />}
      {isCustom && <DateField required={required} field={fields.endAt} label={lang('To', 'Hadi')} />}
      {!isAttached && <CheckboxField wide field={fields.polish} label={lang('Polish the wording', 'Boresha maneno')} />}
    </>
  );
}
