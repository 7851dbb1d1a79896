/*
 * Draws the primary button that starts a new job by opening the wizard without one, fetching the
 * wizard's code by dynamic import when it is clicked.
 */
import { Plus } from 'lucide-preact';
import type { Requisition } from '#contract/recruiting/requisition.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/button.tsx';

/** The wizard and its builders load when they are first wanted. */
export async function openJobWizard(job?: Requisition): Promise<void> {
  const { openCreateJobWizard } = await import('../wizard/job-wizard.tsx');
  openCreateJobWizard(job);
}

export function NewJobButton() {
  return (
    <Button variant="primary" icon={Plus} onClick={() => openJobWizard()}>
      {lang('New Job', 'Kazi Mpya')}
    </Button>
  );
}
