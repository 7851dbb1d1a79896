/*
 * Describes a published job as visitors get it and turns its list entries into text. Nearly
 * everything on the job is optional, so a page has to cope with each missing part.
 */
import type { FormField } from './library.ts';

/** The sign-in-free interface behind the careers site and its embed, below `/api`. */
export const PUBLIC_JOBS_PATH = '/public/jobs';

/** A published job as anyone may see it. */
export interface PublicJob {
  publicSlug?: string;
  title?: string;
  tenantId?: string;
  tenantName?: string;
  companyLogoUrl?: string;
  tenantLogoUrl?: string;
  logoUrl?: string;
  featuredImageUrl?: string;
  department?: string;
  location?: string;
  workplaceType?: string;
  employmentType?: string;
  salaryMin?: number | null;
  salaryMax?: number | null;
  salaryCurrency?: string;
  salaryInterval?: string;
  publishedAt?: string;
  applicationDeadline?: string;
  deadline?: string;
  closeDate?: string;
  viewsCount?: number;
  applicantCount?: number;
  openings?: number;
  descriptionHtml?: string;
  requirements?: ListItem[];
  benefits?: ListItem[];
  form?: { fields: FormField[] };
}

export type ListItem = string | { text?: string; label?: string };

/**
 * Only null or undefined moves on to the next choice, so an empty `text` wins over a filled
 * `label`. `{ label: 'Laptop' }` gives `Laptop`, and an object with neither shows as its JSON.
 */
export function listItemText(item: ListItem): string {
  return typeof item === 'string' ? item : (item.text ?? item.label ?? JSON.stringify(item));
}
