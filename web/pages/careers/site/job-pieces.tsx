import { Banknote, Briefcase, Building2, Globe, MapPin, Users, type LucideIcon } from 'lucide-preact';
import type { PublicJob } from '#contract/recruiting/public-job.ts';
import { classNames } from '#ui/class-names.ts';
import { Avatar } from '#ui/display/avatar.tsx';
import { empTypeLabel, fmtSalary, logoOf, workTypeLabel } from './job-formats.ts';
import './job-pieces.css';

interface JobFact {
  icon: LucideIcon;
  text: string | undefined;
  isPay?: boolean;
}

/** Where, how and for how much. */
export function jobTerms(job: PublicJob): JobFact[] {
  const terms = [
    { icon: MapPin, text: job.location },
    { icon: job.workplaceType === 'remote' ? Globe : Building2, text: workTypeLabel(job.workplaceType) },
    { icon: Briefcase, text: empTypeLabel(job.employmentType) },
    { icon: Banknote, text: fmtSalary(job), isPay: true },
  ];
  return terms.filter(({ text }) => text);
}

/** Only remote work gets its icon here: a long list of icons is slow to draw on a cheap phone. */
export function JobPills({ job, limit }: { job: PublicJob; limit?: number }) {
  const department: JobFact[] = job.department ? [{ icon: Users, text: job.department }] : [];
  return (
    <div class="job-pills">
      {[...department, ...jobTerms(job)].slice(0, limit).map(({ icon: Icon, text, isPay }) => (
        <span class={classNames('job-pill', isPay && 'is-pay')}>
          {Icon === Globe && <Globe size={13} aria-hidden="true" />}
          {text}
        </span>
      ))}
    </div>
  );
}

/** The company's logo or its initials; with `cover`, the job's own picture where it has one. */
export function JobMark({ job, cover }: { job: PublicJob; cover?: boolean }) {
  const picture = (cover && job.featuredImageUrl) || logoOf(job);
  return (
    <span class="job-mark">
      <Avatar name={job.tenantName || job.title || ''} src={picture} size="large" />
    </span>
  );
}
