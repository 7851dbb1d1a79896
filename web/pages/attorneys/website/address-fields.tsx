/*
 * Draws the inputs for a site's web name, status and custom domain, bound to fields the caller
 * owns, so it keeps no state and saves nothing itself.
 */
import { lang } from '#core/language.ts';
import { WORDS } from '#ui/common-words.ts';
import type { Fields } from '#ui/form/field.ts';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { siteStatuses } from './site-data.ts';

/**
 * Returns a bare fragment, so the layout comes from the caller, such as a form grid.
 */
export function AddressFields({ fields }: { fields: Fields<Record<'slug' | 'status' | 'customDomain', string>> }) {
  return (
    <>
      <TextField
        field={fields.slug}
        label={lang('Name in the web address', 'Jina kwenye anwani ya tovuti')}
        placeholder="mrisho-advocates"
      />
      <SelectField field={fields.status} label={WORDS.status()} options={siteStatuses.options()} />
      <TextField
        wide
        field={fields.customDomain}
        label={lang('Custom domain', 'Kikoa chako')}
        placeholder="example.co.tz"
      />
    </>
  );
}
