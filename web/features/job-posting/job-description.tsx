/*
 * Lays out the text of a job: the description, then the requirements and the benefits as check
 * lists. Parts without content leave no heading behind. The description is HTML and is handed to
 * SafeHtml together with sanitizeHtml, whereas list lines are rendered as plain text.
 */
import { Check } from 'lucide-preact';
import { listItemText, type ListItem, type PublicJob } from '#contract/recruiting/public-job.ts';
import { lang } from '#core/language.ts';
import { SafeHtml } from '#ui/display/safe-html.tsx';
import { sanitizeHtml } from './sanitise-description.ts';
import './job-description.css';

function CheckList({ heading, items = [] }: { heading: string; items: ListItem[] | undefined }) {
  // Blank lines are dropped before counting, so a list holding only spaces disappears as an empty
  // or undefined one does.
  const lines = items.map(listItemText).filter((line) => line.trim());
  if (lines.length === 0) return null;
  return (
    <section>
      <h2>{heading}</h2>
      <ul class="check-list plain-list">
        {lines.map((line) => (
          <li>
            <Check size={16} aria-hidden="true" />
            {line}
          </li>
        ))}
      </ul>
    </section>
  );
}

/** The body of a job's public page, which the recruiter's preview also shows. */
export function JobDescription({ job }: { job: Pick<PublicJob, 'descriptionHtml' | 'requirements' | 'benefits'> }) {
  return (
    <div class="job-description">
      {job.descriptionHtml && (
        <section>
          <h2>{lang('About the role', 'Kuhusu kazi hii')}</h2>
          <SafeHtml class="job-prose" html={job.descriptionHtml} sanitise={sanitizeHtml} />
        </section>
      )}
      <CheckList heading={lang('Requirements', 'Sifa zinazohitajika')} items={job.requirements} />
      <CheckList heading={lang('Benefits', 'Marupurupu')} items={job.benefits} />
    </div>
  );
}
