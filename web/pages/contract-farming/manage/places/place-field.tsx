import { namesOf, type Place, placeOf, placePath } from '#contract/farming/manage/farm-index.ts';
import { live } from '#contract/farming/manage/farm-records.ts';
import { lang } from '#core/language.ts';
import type { Field } from '#ui/form/field.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { farmIndex } from '../../store/farm-view.ts';
import { FARM_WORDS } from '../terms.ts';

/** Ids are unique among all farm records, so one id names a farm, a plot or a sub-plot. */
export function placeWithId(id: string): Place {
  return placeOf(farmIndex(), { farmId: id, plotId: id, subPlotId: id });
}

const pathOf = (id: string) => placePath(namesOf(placeWithId(id)));

/** Each farm, followed by its plots, each followed by its sub-plots. */
export function placeOptions() {
  const { blob, plotsOf, subPlotsOf } = farmIndex();
  return live(blob.farms)
    .flatMap((farm) => [farm, ...plotsOf(farm.id).flatMap((plot) => [plot, ...subPlotsOf(plot.id)])])
    .map(({ id }) => ({ value: id, label: pathOf(id) }));
}

export function PlaceField({ field, required = true }: { field: Field<string>; required?: boolean }) {
  return (
    <PickerField
      label={FARM_WORDS.place()}
      placeholder={lang('Farm, plot or subplot', 'Shamba, kitalu au kitalu kidogo')}
      noMatch={lang('No such place. Add the farm first.', 'Hakuna mahali hapo. Ongeza shamba kwanza.')}
      options={placeOptions()}
      valueLabel={pathOf(field.value)}
      required={required}
      wide
      field={field}
    />
  );
}
