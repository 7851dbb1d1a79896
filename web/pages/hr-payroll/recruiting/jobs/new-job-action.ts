import type { ServedJob } from '#contract/recruiting/job-requests.ts';
import { lang } from '#core/language.ts';
import type { Action } from '#ui/actions/menu.tsx';

/** The wizard and its builders load when they are first wanted. */
export async function openJobWizard(job?: ServedJob): Promise<void> {
  const { openCreateJobWizard } = await import('../wizard/job-wizard.tsx');
  openCreateJobWizard(job);
}

export function newJobAction(): Action {
  return { label: lang('New Job', 'Kazi Mpya'), run: () => openJobWizard() };
}
