/*
 * Builds the action that opens a client's progress report, or gives undefined without a client id
 * or the needed access. The drawer's module is imported when the action runs.
 */
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { may, mayOpen } from '../access.ts';

export const progressReportWord = () => lang('Client progress report', 'Ripoti ya maendeleo ya mteja');

export function clientReportAction(clientId: string | undefined): Action | undefined {
  if (!clientId || !mayOpen('create-report') || !may('reports.read')) return undefined;
  return {
    label: progressReportWord(),
    run: async () => void (await forDialog(import('./progress-drawer.tsx')))?.openProgressReport(clientId),
  };
}
