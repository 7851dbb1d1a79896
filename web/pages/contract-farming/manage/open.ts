/*
 * Opens the farm dialogs and drawers from anywhere, fetching their code when they are first
 * needed. An opener starts the import and hands it to `withFarms`, which waits for both the code
 * and the farm records before it runs the dialog. `withOwnFarms` adds a check that the member may
 * keep records, made after the farms have arrived because the answer depends on them. The same
 * imports are listed in `FIELD_CODE`, so that they can be fetched ahead for use without a
 * connection.
 */
import type { Entity, EntityKind } from '#contract/farming/manage/activity-flow.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { onDemand } from '#shell/on-demand.ts';
import { fetchWhenIdle } from '#shell/sections/section-code.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { mayKeepRecords, roleRefusal } from '../oversight/rights.ts';
import { farmStore } from '../store/farm-store.ts';
import type { ActivityStart } from './activities/activity-dialog.tsx';

/** Nothing is edited before the server has been asked for its copy, or an old one could replace it. */
export async function withFarms<Module>(
  module: Promise<Module | undefined>,
  run: (module: Module) => unknown,
): Promise<void> {
  // The code and the farms are waited for together, not one after the other. `forFarmDialog`
  // throws away the outcome of its own load, so it is this one that shows whether the farms could
  // be read.
  const [loaded, farms] = await Promise.all([onDemand(module), farmStore.load()]);
  // Without the module there is nothing to run, and this ends without a message of its own, even
  // if the farms failed too.
  if (!loaded) return;
  const opening = lang('Could not load the farms: ', 'Imeshindwa kupakia mashamba: ');
  // The result of `run` is not awaited, so the returned promise settles once the dialog has been
  // started, not when the member closes it.
  if (farms.ok) void run(loaded);
  else toast(failureText(farms, { opening }), 'error');
}

/** As `forDialog`, which knows nothing of the farms that `withFarms` waits for. */
export const forFarmDialog = async <Module>(module: Promise<Module>): Promise<Module | undefined> =>
  (await forDialog(Promise.all([module, farmStore.load()])))?.[0];

/** For a form that changes what only some may keep. Who that is, the farms themselves tell. */
export const withOwnFarms = <Module>(
  module: Promise<Module | undefined>,
  run: (module: Module) => unknown,
): Promise<void> => withFarms(module, (loaded) => (mayKeepRecords() ? run(loaded) : toast(roleRefusal(), 'error')));

/**
 * These are functions so that nothing is fetched until one is called. Calling one again is cheap,
 * since a module that has been imported is not loaded a second time.
 */
const places = () => import('./places/place-dialogs.tsx');
const plants = () => import('./plants/plant-dialogs.tsx');
const workers = () => import('./workers/worker-dialogs.tsx');
const entityDrawer = () => import('./drawer/entity-drawer.tsx');
const activityForm = () => import('./activities/activity-dialog.tsx');
const saleForm = () => import('./money/sale-dialog.tsx');
const expenseForm = () => import('./money/expense-dialog.tsx');
const expenseDrawer = () => import('../payments/expense-drawer.tsx');
const stepForm = () => import('./plants/step-dialog.tsx');
const plantLibrary = () => import('./plants/plant-library.tsx');
const unitDetail = () => import('./units/unit-detail.tsx');

/** What a member in the field needs without a connection, the likeliest first. */
const FIELD_CODE = [
  activityForm,
  () => import('./activities/activity-changes.ts'),
  expenseForm,
  saleForm,
  entityDrawer,
  () => import('./payments/mark-paid.ts'),
  workers,
  places,
  plants,
  stepForm,
  expenseDrawer,
  plantLibrary,
  unitDetail,
  () => import('./trash/trash-actions.ts'),
];

/**
 * Fetches the code ahead of its use but opens nothing. The farm records are not part of it;
 * `withFarms` still asks for those when a form is opened.
 */
export const fetchFieldCode = (): Promise<void> => fetchWhenIdle(() => FIELD_CODE);

/**
 * Goes through `withFarms`, so a member who may not keep records can still look at an entity.
 */
export const openEntity = (kind: EntityKind, id: string, tab?: string) =>
  withFarms(forFarmDialog(entityDrawer()), (drawer) => drawer.openEntityDrawer({ kind, id, tab }));

/**
 * With an id the form edits that farm, without one it adds a farm.
 */
export const openFarmForm = (farmId?: string) =>
  withOwnFarms(forFarmDialog(places()), (forms) => forms.openFarmDialog(farmId));
export const openAddPlot = (farmId?: string) =>
  withOwnFarms(forFarmDialog(places()), (forms) => forms.openAddPlotDialog(farmId));
export const openAddSubPlot = (plotId?: string) =>
  withOwnFarms(forFarmDialog(places()), (forms) => forms.openAddSubPlotDialog(plotId));
/**
 * Takes the id of a plot or of a sub-plot; the dialog finds out which it is.
 */
export const openEditLand = (id: string) =>
  withOwnFarms(forFarmDialog(places()), (forms) => forms.openEditLandDialog(id));
export const openAssignPlant = (plotId: string) =>
  withOwnFarms(forFarmDialog(places()), (forms) => forms.openAssignPlantDialog(plotId));

/**
 * Unlike the land, sale and expense forms, this one opens without the check on keeping records.
 */
export const openActivityForm = (start?: ActivityStart) =>
  withFarms(forFarmDialog(activityForm()), (form) => form.openActivityDialog(start));
export const openSaleForm = (placeId?: string) =>
  withOwnFarms(forFarmDialog(saleForm()), (form) => form.openSaleDialog(placeId));
export const openExpenseForm = (start?: { placeId?: string; expenseId?: string }) =>
  withOwnFarms(forFarmDialog(expenseForm()), (form) => form.openExpenseDialog(start));

/**
 * Opens the expense for reading, without the check that `openExpenseForm` makes before a change.
 */
export const openExpense = (id: string) =>
  withFarms(forFarmDialog(expenseDrawer()), (drawer) => drawer.openExpenseDrawer(id));

/**
 * The one opener that passes its import on without `forFarmDialog`. `withFarms` still holds it
 * back until the farms are loaded.
 */
export const openAddPlant = () => withOwnFarms(plants(), (forms) => forms.addPlantWithFormula());
export const openEditPlant = (plantId: string) =>
  withOwnFarms(forFarmDialog(plants()), (forms) => forms.openEditPlantDialog(plantId));
export const openStepForm = (plantId: string, position?: number) =>
  withOwnFarms(forFarmDialog(stepForm()), (form) => form.openStepDialog(plantId, position));
export const openPlantLibrary = (placeId?: string) =>
  withFarms(forFarmDialog(plantLibrary()), (library) => library.openPlantList(placeId));

export const openVibarua = () => withOwnFarms(forFarmDialog(workers()), (forms) => forms.openVibaruaDialog());
export const openEditKibarua = (id: string) =>
  withOwnFarms(forFarmDialog(workers()), (forms) => forms.openEditKibaruaDialog(id));
/**
 * Checks no right to keep records here, unlike the other two openers for workers.
 */
export const openPayKibarua = (id?: string) =>
  withFarms(forFarmDialog(workers()), (forms) => forms.openPayKibaruaDialog(id));

export const openUnit = (unit: string, scope?: Entity) =>
  withFarms(forFarmDialog(unitDetail()), (detail) => detail.openUnitDetail(unit, scope));
