/*
 * Offers venues and institutions as fields in which a name is its own value, so a new one needs no
 * request. The suggestions come from the current court pack, and without a pack the pack's part is
 * empty. Form props are spread last and can replace the placeholder.
 */
import { lang } from '#core/language.ts';
import { MultiPickerField } from '#ui/form/multi-picker-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { currentCourtPack } from '../firm-data.ts';
import { type FirmPickerProps, typedNames } from './picker-source.ts';

export function VenuePicker(props: FirmPickerProps) {
  return (
    <SuggestField
      {...typedNames(currentCourtPack()?.sampleCourtNames ?? [])}
      placeholder={lang('Search or type venue…', 'Tafuta au andika mahali…')}
      {...props}
    />
  );
}

/**
 * Chosen names join the pack's, so one typed earlier still has an option. The sort works on a new
 * array and leaves the pack's list alone; typedNames then drops repeats: B, A with B chosen gives
 * A, B.
 */
const institutionsWith = (chosen: readonly string[]) =>
  typedNames([...(currentCourtPack()?.institutions ?? []), ...chosen].sort());

export function InstitutionPicker(props: FirmPickerProps) {
  return (
    <SuggestField
      {...institutionsWith([])}
      placeholder={lang('Search or create institution…', 'Tafuta au unda taasisi…')}
      {...props}
    />
  );
}

export function InstitutionsPicker(props: FirmPickerProps<string[]>) {
  return (
    <MultiPickerField
      {...institutionsWith(props.field.value)}
      placeholder={lang('Search or create institutions…', 'Tafuta au unda taasisi…')}
      {...props}
    />
  );
}
