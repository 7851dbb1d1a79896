/*
 * Lets a form choose a plant by id, or create one without leaving the form. Text that is typed as
 * a new plant goes to the add dialog, and the saved plant comes back as an option. A link beside
 * the label opens the whole library.
 */
import { live, type Plant } from '#contract/farming/manage/farm-records.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import type { Field } from '#ui/form/field.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { farmBlob, findRecord } from '../../store/farm-store.ts';
import { FARM_WORDS } from '../terms.ts';
import { openAddPlantDialog } from './plant-dialogs.tsx';
import { openPlantList } from './plant-library.tsx';
import { seasonText, yieldText } from './plant-words.ts';

function plantOption(plant: Plant) {
  return {
    value: plant.id,
    label: plant.name,
    sub: dotted(seasonText(plant), yieldText(plant)),
    aside: plant.isTenantDefault ? lang('default', 'chaguo-msingi') : undefined,
  };
}

/**
 * Gives undefined when the dialog ends without a saved plant, so there is no option to select.
 */
async function createPlant(name: string) {
  const plant = await openAddPlantDialog(name);
  return plant && plantOption(plant);
}

interface PlantPickerProps {
  field: Field<string>;
  label?: string;
  placeholder?: string;
  required?: boolean;
}

/**
 * The props are spread last, so a caller's label or placeholder replaces the default here. The
 * field and the required flag reach the picker only through that spread.
 */
export function PlantPicker(props: PlantPickerProps) {
  return (
    <PickerField
      label={FARM_WORDS.plant()}
      placeholder={lang('Search plant or type a new one…', 'Tafuta zao au andika jipya…')}
      options={live(farmBlob().plants).map(plantOption)}
      valueLabel={findRecord('plants', props.field.value)?.name}
      limit={30}
      create={createPlant}
      createLabel={(name) => lang(`＋ Create new plant: "${name}"`, `＋ Unda zao jipya: "${name}"`)}
      labelAction={
        <Button variant="link" size="small" onClick={() => openPlantList()}>
          {lang('Manage plant library…', 'Simamia maktaba ya mazao…')}
        </Button>
      }
      wide
      {...props}
    />
  );
}
