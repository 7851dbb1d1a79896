/*
 * Holds the dialogs that add and edit farms, plots and sub-plots, and the one that assigns a plant
 * to a plot. Stored records are turned into form values and back by pairs of functions,
 * `landValues` with `landFields` and the `initial` values with `farmFields`, where an empty size
 * is null in the form and 0 in the record. An edit runs both the initial and the submitted values
 * through the same conversion and saves the difference. The pickers can open the add dialogs
 * themselves, so a missing farm or plot can be created without leaving the form that needs it.
 */
import { type Farm, type Land, live, type Mapped, type Plot } from '#contract/farming/manage/farm-records.ts';
import { polygonText, typedBoundary } from '#contract/farming/map/coordinates.ts';
import { lang } from '#core/language.ts';
import { succeed } from '#core/requests/request.ts';
import { changedFields } from '#core/saves/changed-fields.ts';
import type { Field, Fields } from '#ui/form/field.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { NumberField } from '#ui/form/number-field.tsx';
import { toOptions } from '#ui/form/options/options.ts';
import { PickerField } from '#ui/form/picker-field.tsx';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { BoundaryField } from '../../map/boundary/boundary-field.tsx';
import { REGIONS } from '../../scheme/scheme-terms.ts';
import { addRecords, changeFarm, changeRecord, farmBlob, findRecord, newRecordId } from '../../store/farm-store.ts';
import { PlantPicker } from '../plants/plant-picker.tsx';
import { FARM_WORDS } from '../terms.ts';
import { DeleteButton } from '../trash/delete-button.tsx';
import { moveToTrash } from '../trash/trash-actions.ts';

const farmOption = ({ id, name, location }: Farm) => ({ value: id, label: `${name} (${location || '—'})` });

/**
 * Plots of different farms may share a name, so the farm's name is added. If the farm is not
 * found, the plot's name stands alone.
 */
function plotOption({ id, name, farmId }: Plot) {
  const farm = findRecord('farms', farmId);
  return { value: id, label: farm ? `${name} (${farm.name})` : name };
}

const saved = () => lang('Changes saved.', 'Mabadiliko yamehifadhiwa.');

/** A boundary that was not touched keeps its surveyed area, which its thinned points would not give. */
function boundaryChanges(text: string, stored: Mapped | undefined) {
  // Undefined adds no keys when it is spread into the record's fields, so an untouched boundary
  // does not appear among the changes at all.
  return text === polygonText(stored?.geoPolygon) ? undefined : typedBoundary(text);
}

function FarmPicker({ field }: { field: Field<string> }) {
  // Opens the farm dialog with the typed name filled in. If that dialog is left without saving,
  // undefined is passed on and there is no new option to pick.
  async function create(name: string) {
    const farm = await openFarmDialog(undefined, name);
    return farm && farmOption(farm);
  }

  return (
    <PickerField
      label={FARM_WORDS.farm()}
      placeholder={lang('Search farm or type a new one…', 'Tafuta shamba au andika jipya…')}
      options={live(farmBlob().farms).map(farmOption)}
      create={create}
      createLabel={(name) => lang(`+ Create new Farm “${name}”`, `+ Unda Shamba jipya “${name}”`)}
      required
      wide
      field={field}
    />
  );
}

function PlotPicker({ label, field }: { label: string; field: Field<string> }) {
  // Works as in `FarmPicker`. The dialog opened here has a farm picker of its own, so a farm, a
  // plot and a sub-plot can be created in one go.
  async function create(name: string) {
    const plot = await openAddPlotDialog(undefined, name);
    return plot && plotOption(plot);
  }

  return (
    <PickerField
      label={label}
      placeholder={lang('Search plot or type a new one…', 'Tafuta kitalu au andika kipya…')}
      options={live(farmBlob().plots).map(plotOption)}
      create={create}
      createLabel={(name) => lang(`+ Create new Plot “${name}”`, `+ Unda Kitalu kipya “${name}”`)}
      required
      wide
      field={field}
    />
  );
}

interface FarmValues {
  name: string;
  location: string;
  totalSize: number | null;
  polygonText: string;
}

/**
 * Used for the values before and after an edit, so that both are trimmed and have their empty size
 * as 0 before they are compared.
 */
function farmFields({ name, location, totalSize, polygonText: text }: FarmValues, stored: Farm | undefined) {
  const boundary = boundaryChanges(text, stored);
  // The stored perimeter and vertex count belong to the old outline. Setting them to undefined
  // along with a new boundary keeps them from staying beside a shape they do not describe.
  const shape = boundary && { ...boundary, boundaryPerimeterM: undefined, boundaryVertices: undefined };
  return { name: name.trim(), location: location.trim(), totalSize: totalSize ?? 0, ...shape };
}

/** Adds a farm, or edits the one named. */
export function openFarmDialog(farmId?: string, typedName = ''): Promise<Farm | undefined> {
  // Whether a farm was found, not whether an id was given, decides between editing and adding from
  // here on.
  const stored = findRecord('farms', farmId);
  // A stored size of 0 is shown as an empty field. The typed name is used when there is no stored
  // farm to take one from.
  const initial: FarmValues = {
    name: stored?.name ?? typedName,
    location: stored?.location ?? '',
    totalSize: stored?.totalSize || null,
    polygonText: polygonText(stored?.geoPolygon),
  };
  return openFormDialog({
    title: stored ? lang('Edit Farm', 'Hariri Shamba') : lang('Add Farm', 'Ongeza Shamba'),
    initial,
    body: (form) => (
      <>
        <TextField
          label={lang('Farm name', 'Jina la shamba')}
          placeholder={lang('e.g. Shamba Kuu', 'mf. Shamba Kuu')}
          required={lang('Farm name is required.', 'Jina la shamba linahitajika.')}
          wide
          field={form.fields.name}
        />
        <SuggestField
          label={FARM_WORDS.location()}
          placeholder={lang('Type region', 'Andika mkoa')}
          options={toOptions(REGIONS)}
          field={form.fields.location}
        />
        <NumberField
          label={lang('Total size (acres)', 'Ukubwa wote (ekari)')}
          placeholder={lang('e.g. 15', 'mf. 15')}
          nullable
          min={0}
          field={form.fields.totalSize}
        />
        <BoundaryField of="farm" field={form.fields.polygonText} acresField={form.fields.totalSize} />
        {stored && (
          <DeleteButton form={form} remove={() => moveToTrash('farms', stored.id)}>
            {lang('Delete farm', 'Futa shamba')}
          </DeleteButton>
        )}
      </>
    ),
    submit(values) {
      const fields = farmFields(values, stored);
      // An edit passes on just the fields that differ, so those the member left alone are not
      // written back. A stored size of 0 becomes null in the form and 0 again here on both sides,
      // and so does not count as a change.
      const farm = stored
        ? changeRecord('farms', stored.id, changedFields(farmFields(initial, stored), fields))
        : { id: newRecordId('farm'), ...fields };
      // A string from `submit` is the message for a failure. This one is reached when the farm
      // being edited can no longer be changed, as a new farm is always an object.
      if (!farm) return lang('Farm not found.', 'Shamba halikupatikana.');
      // `changeRecord` has already saved an edited farm; adding it as well would enter it twice.
      if (!stored) addRecords('farms', farm);
      return succeed(farm);
    },
    success: ({ name }) => (stored ? saved() : lang(`Farm "${name}" created.`, `Shamba "${name}" limeundwa.`)),
  });
}

/**
 * Accepts a partial record, so that an add dialog can start from nothing or from a typed name, and
 * an edit dialog from the stored land.
 */
function landValues(land: Partial<Land>) {
  return {
    name: land.name ?? '',
    sizeAcres: land.sizeAcres || null,
    plantId: land.plantId ?? '',
    polygonText: polygonText(land.geoPolygon),
  };
}

type LandValues = ReturnType<typeof landValues>;

/**
 * The reverse of `landValues`. Without `stored` the boundary text is compared with that of a land
 * that has none.
 */
function landFields({ name, sizeAcres, plantId, polygonText: text }: LandValues, stored?: Land) {
  return { name: name.trim(), sizeAcres: sizeAcres ?? 0, plantId, ...boundaryChanges(text, stored) };
}

/**
 * The fields common to plots and sub-plots; `isPlot` changes the wording and what the boundary is
 * said to belong to. The parent picker is left to the add dialogs, so an edit cannot move land to
 * another parent.
 */
function LandFields({ fields, isPlot }: { fields: Fields<LandValues>; isPlot: boolean }) {
  return (
    <>
      <TextField
        label={isPlot ? lang('Plot name', 'Jina la kitalu') : lang('Subplot name', 'Jina la kitalu kidogo')}
        placeholder={
          isPlot ? lang('e.g. Plot A1', 'mf. Kitalu A1') : lang('e.g. North half, Row 3', 'mf. Nusu ya kaskazini')
        }
        required
        field={fields.name}
      />
      <NumberField
        label={lang('Size (acres)', 'Ukubwa (ekari)')}
        placeholder={
          isPlot
            ? lang('auto from coordinates or e.g. 5', 'kutokana na mipaka au mf. 5')
            : lang('auto from coordinates or e.g. 1.5', 'kutokana na mipaka au mf. 1.5')
        }
        nullable
        min={0}
        field={fields.sizeAcres}
      />
      <PlantPicker
        label={lang('Plant (optional)', 'Zao (si lazima)')}
        placeholder={lang(
          'Search or create plant — leave empty to assign later',
          'Tafuta au unda zao — acha wazi uweke baadaye',
        )}
        field={fields.plantId}
      />
      <BoundaryField of={isPlot ? 'plot' : 'subplot'} field={fields.polygonText} acresField={fields.sizeAcres} />
    </>
  );
}

export function openAddPlotDialog(farmId?: string, typedName = ''): Promise<Plot | undefined> {
  // Starts with the farm that was asked for, or else the first live one. With no farms at all the
  // picker is empty, and a farm must be chosen or created there.
  return openFormDialog({
    title: lang('Add Plot', 'Ongeza Kitalu'),
    initial: { farmId: farmId ?? live(farmBlob().farms)[0]?.id ?? '', ...landValues({ name: typedName }) },
    body: ({ fields }) => (
      <>
        <FarmPicker field={fields.farmId} />
        <LandFields fields={fields} isPlot />
      </>
    ),
    submit(values) {
      const plot = { id: newRecordId('plot'), farmId: values.farmId, ...landFields(values) };
      // The plot is added and selected in a single change. The selected sub-plot is cleared with
      // it, as it would belong to the plot selected before.
      changeFarm(({ plots }) => ({ plots: [...plots, plot], selectedPlotId: plot.id, selectedSubPlotId: '' }));
      return succeed(plot);
    },
    success: ({ name }) => lang(`Plot "${name}" created.`, `Kitalu "${name}" kimeundwa.`),
  });
}

/**
 * An empty id falls through to the first live plot, which the member can still change in the
 * picker.
 */
export function openAddSubPlotDialog(plotId = '') {
  return openFormDialog({
    title: lang('Add Subplot', 'Ongeza Kitalu Kidogo'),
    description: lang(
      'You can add activities to this subplot from the plot detail panel.',
      'Unaweza kuongeza shughuli za kitalu hiki kidogo kwenye ukurasa wa kitalu.',
    ),
    initial: { plotId: plotId || (live(farmBlob().plots)[0]?.id ?? ''), ...landValues({}) },
    body: ({ fields }) => (
      <>
        <PlotPicker label={lang('Parent plot', 'Kitalu kikuu')} field={fields.plotId} />
        <LandFields fields={fields} isPlot={false} />
      </>
    ),
    // The id is made at submission, so opening the dialog and leaving it uses none up.
    submit: (values) =>
      succeed(addRecords('subPlots', { id: newRecordId('sub'), plotId: values.plotId, ...landFields(values) })),
    success: lang('Subplot added.', 'Kitalu kidogo kimeongezwa.'),
  });
}

/**
 * Gives the form its outcome: success without a value, as the callers need no record back, or a
 * message when the land is not found in the list.
 */
function changeLand(list: 'plots' | 'subPlots', id: string, changes: Partial<Land>) {
  if (changeRecord(list, id, changes)) return succeed(null);
  return list === 'plots'
    ? lang('Plot not found.', 'Kitalu hakikupatikana.')
    : lang('Subplot not found.', 'Kitalu kidogo hakikupatikana.');
}

/** For a plot or a sub-plot. */
export function openEditLandDialog(id: string) {
  // The caller does not say which kind of land the id belongs to, so both lists are searched. A
  // plot wins; anything else is treated as a sub-plot.
  const plot = findRecord('plots', id);
  const subPlot = findRecord('subPlots', id);
  const list = plot ? 'plots' : 'subPlots';
  // The parent is a farm for a plot and a plot for a sub-plot. It serves the description alone,
  // which is left out when the parent is not found.
  const parent = plot ? findRecord('farms', plot.farmId) : findRecord('plots', subPlot?.plotId);
  const stored = plot ?? subPlot;
  const initial = landValues(stored ?? {});
  return openFormDialog({
    title: plot ? lang('Edit Plot', 'Hariri Kitalu') : lang('Edit Subplot', 'Hariri Kitalu Kidogo'),
    description: parent && `${plot ? FARM_WORDS.farm() : FARM_WORDS.plot()}: ${parent.name}`,
    initial,
    body: (form) => (
      <>
        <LandFields fields={form.fields} isPlot={Boolean(plot)} />
        <DeleteButton form={form} remove={() => moveToTrash(list, id)}>
          {plot ? lang('Delete plot', 'Futa kitalu') : lang('Delete subplot', 'Futa kitalu kidogo')}
        </DeleteButton>
      </>
    ),
    // `stored` goes into both conversions. The initial text always matches it and gives no
    // boundary keys, so a boundary shows up as a change just when the member has edited the text.
    submit: (values) => changeLand(list, id, changedFields(landFields(initial, stored), landFields(values, stored))),
    success: saved(),
  });
}

/**
 * The plant field starts empty even if the plot has a plant, and the choice replaces that one.
 */
export function openAssignPlantDialog(plotId: string) {
  return openFormDialog({
    title: lang('Assign Plant', 'Weka Zao'),
    initial: { plotId, plantId: '' },
    body: ({ fields }) => (
      <>
        <PlotPicker label={FARM_WORDS.plot()} field={fields.plotId} />
        <PlantPicker required field={fields.plantId} />
      </>
    ),
    // Uses the plot from the form, not the argument, because the member may have picked another
    // one. Nothing but the plant is changed.
    submit: (values) => changeLand('plots', values.plotId, { plantId: values.plantId }),
    success: saved(),
  });
}
