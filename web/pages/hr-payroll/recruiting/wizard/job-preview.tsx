/*
 * Opens a dialog that shows how the job in the draft would read to a candidate. The draft's
 * details pass through detailsBody, are turned into short badges, and stand above the description.
 * Nothing is saved, and the Apply button is disabled.
 */
import type { JobDetails } from '#contract/recruiting/job-requests.ts';
import { lang } from '#core/language.ts';
import { formatNumber } from '#core/money.ts';
import { JobDescription } from '#features/job-posting/job-description.tsx';
import { EMPLOYMENT_TYPES, WORKPLACE_TYPES } from '#features/job-posting/job-terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { Badge } from '#ui/display/badge.tsx';
import { CancelButton, Dialog } from '#ui/overlay/dialog.tsx';
import { openDialog } from '#ui/overlay/open-dialog.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { PAY_PERIODS } from './details-step.tsx';
import { detailsBody, type JobDraft } from './job-draft.ts';

/**
 * Joins the amounts that are given: 500 and 800 read as "TZS 500 – TZS 800 / month", a single one
 * has no dash. Null and 0 both count as not given. The text is empty when no amount is left or the
 * salary is hidden from the board.
 */
function salaryText({ showSalaryOnBoard, salaryMin, salaryMax, salaryCurrency, salaryInterval }: JobDetails) {
  const amounts = [salaryMin, salaryMax].flatMap((pay) => (pay ? `${salaryCurrency} ${formatNumber(pay)}` : []));
  return showSalaryOnBoard && amounts.length > 0 ? `${amounts.join(' – ')} / ${PAY_PERIODS.label(salaryInterval)}` : '';
}

export function openJobPreview(draft: JobDraft): void {
  // Uses the same conversion as saving, so the preview shows the trimmed title and the upper-case
  // currency.
  const details = detailsBody(draft.details);
  const salary = salaryText(details);
  // Missing facts are falsy here and filtered out below, so they leave no empty badge.
  const facts = [
    details.department,
    details.location && `📍 ${details.location}`,
    WORKPLACE_TYPES.label(details.workplaceType),
    EMPLOYMENT_TYPES.label(details.employmentType),
    salary && `💰 ${salary}`,
  ];
  void openDialog(() => (
    <Dialog
      title={details.title || lang('Untitled job', 'Kazi isiyo na jina')}
      size="large"
      footer={<CancelButton>{lang('Close preview', 'Funga mwonekano')}</CancelButton>}
    >
      <Row>
        {facts.filter(Boolean).map((fact) => (
          <Badge>{fact}</Badge>
        ))}
      </Row>
      <JobDescription job={draft.posting} />
      <Button variant="primary" size="large" disabled>
        {lang('Apply now', 'Omba sasa')}
      </Button>
    </Dialog>
  ));
}
