import type { Entity, EntityKind } from '#contract/farming/manage/activity-flow.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { mayKeepRecords, roleRefusal } from '../oversight/rights.ts';
import { farmStore } from '../store/farm-store.ts';
import type { ActivityStart } from './activities/activity-dialog.tsx';

/** Nothing is edited before the server has been asked for its copy, or an old one could replace it. */
export async function withFarms<Module>(module: Promise<Module>, run: (module: Module) => unknown): Promise<void> {
  const [loaded, farms] = await Promise.all([module, farmStore.load()]);
  const opening = lang('Could not load the farms: ', 'Imeshindwa kupakia mashamba: ');
  if (farms.ok) void run(loaded);
  else toast(failureText(farms, { opening }), 'error');
}

/** For a form that changes what only some may keep. Who that is, the farms themselves tell. */
export const withOwnFarms = <Module>(module: Promise<Module>, run: (module: Module) => unknown): Promise<void> =>
  withFarms(module, (loaded) => (mayKeepRecords() ? run(loaded) : toast(roleRefusal(), 'error')));

const places = () => import('./places/place-dialogs.tsx');
const plants = () => import('./plants/plant-dialogs.tsx');
const workers = () => import('./workers/worker-dialogs.tsx');

export const openEntity = (kind: EntityKind, id: string, tab?: string) =>
  withFarms(import('./drawer/entity-drawer.tsx'), (drawer) => drawer.openEntityDrawer({ kind, id, tab }));

export const openFarmForm = (farmId?: string) => withOwnFarms(places(), (forms) => forms.openFarmDialog(farmId));
export const openAddPlot = (farmId?: string) => withOwnFarms(places(), (forms) => forms.openAddPlotDialog(farmId));
export const openAddSubPlot = (plotId?: string) =>
  withOwnFarms(places(), (forms) => forms.openAddSubPlotDialog(plotId));
export const openEditLand = (id: string) => withOwnFarms(places(), (forms) => forms.openEditLandDialog(id));
export const openAssignPlant = (plotId: string) =>
  withOwnFarms(places(), (forms) => forms.openAssignPlantDialog(plotId));

export const openActivityForm = (start?: ActivityStart) =>
  withFarms(import('./activities/activity-dialog.tsx'), (form) => form.openActivityDialog(start));
export const openSaleForm = (placeId?: string) =>
  withOwnFarms(import('./money/sale-dialog.tsx'), (form) => form.openSaleDialog(placeId));
export const openExpenseForm = (start?: { placeId?: string; expenseId?: string }) =>
  withOwnFarms(import('./money/expense-dialog.tsx'), (form) => form.openExpenseDialog(start));

export const openExpense = (id: string) =>
  withFarms(import('../payments/expense-drawer.tsx'), (drawer) => drawer.openExpenseDrawer(id));

export const openAddPlant = () => withOwnFarms(plants(), (forms) => forms.addPlantWithFormula());
export const openEditPlant = (plantId: string) => withOwnFarms(plants(), (forms) => forms.openEditPlantDialog(plantId));
export const openStepForm = (plantId: string, position?: number) =>
  withOwnFarms(import('./plants/step-dialog.tsx'), (form) => form.openStepDialog(plantId, position));
export const openPlantLibrary = (placeId?: string) =>
  withFarms(import('./plants/plant-library.tsx'), (library) => library.openPlantList(placeId));

export const openVibarua = () => withOwnFarms(workers(), (forms) => forms.openVibaruaDialog());
export const openEditKibarua = (id: string) => withOwnFarms(workers(), (forms) => forms.openEditKibaruaDialog(id));
export const openPayKibarua = (id?: string) => withFarms(workers(), (forms) => forms.openPayKibaruaDialog(id));

export const openUnit = (unit: string, scope?: Entity) =>
  withFarms(import('./units/unit-detail.tsx'), (detail) => detail.openUnitDetail(unit, scope));
