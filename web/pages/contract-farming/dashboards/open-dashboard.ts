/*
 * Routes a request to open or print a farm record to the screen that handles its kind. Plant and
 * activity lists go to their own places, drawer kinds go to openEntity, and the rest go to the
 * dashboard dialog. The dialog and the printer are imported only when needed.
 */
import { goToSection } from '#shell/sections/section-navigation.ts';
import { forFarmDialog, openEntity, openPlantLibrary, withFarms } from '../manage/open.ts';

const DRAWER_KINDS = ['farm', 'plot', 'subplot', 'activity', 'plant'] as const;

function openFromSpec(kind: string, id: string): Promise<void> {
  // The dialog receives openDashboard as an argument, so links inside it can take the same route
  // without importing this module.
  return withFarms(forFarmDialog(import('./dashboard-dialog.tsx')), (dialog) =>
    dialog.openDashboardDialog(kind, id, openDashboard),
  );
}

/** The one way to a farm record. The kinds that have a drawer get their dashboard only when the drawer fails. */
export async function openDashboard(kind: string, id = '', { tab }: { tab?: string } = {}): Promise<void> {
  if (kind === 'plants-db') return openPlantLibrary();
  // Both 'plot:p7' and 'farm:p7' become 'p7'. An id with nothing after the prefix becomes
  // undefined.
  if (kind === 'plant-list') return openPlantLibrary(id.replace(/^(plot|farm):/, '') || undefined);
  if (kind === 'activity-list') return id ? openEntity('plot', id, 'timeline') : void goToSection('activities');
  const drawerKind = DRAWER_KINDS.find((own) => own === kind);
  if (!drawerKind) return openFromSpec(kind, id);
  // The fallback drops the tab, and if it fails too, the caller gets that second error.
  return openEntity(drawerKind, id, tab).catch((error: unknown) => {
    console.error('[fm-drawer]', error);
    return openFromSpec(kind, id);
  });
}

export function printEntity(kind: string, id: string): Promise<void> {
  return withFarms(import('./print-entity.tsx'), (printer) => printer.printRecord(kind, id));
}
