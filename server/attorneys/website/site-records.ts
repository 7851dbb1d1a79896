/*
 * Defines the records that a firm's website is kept in, and the helpers that read them. websiteOf
 * builds a complete website even for a firm that has stored nothing. previewToken and
 * previewedTenant are two ends of one format and must change together.
 */
import type { BlogPost } from '#contract/attorneys/website/blog-post.ts';
import type { PublicSite, SiteCopy, Website } from '#contract/attorneys/website/site.ts';
import { wholeWebsite } from '#contract/attorneys/website/themes.ts';
import { now } from '#contract/clock.ts';
import { HOUR_MS } from '#contract/durations.ts';
import { restoreAtRest } from '#server/backup/restore-rules.ts';
import type { Services, TenantContext } from '#server/platform/context.ts';
import { storePicture } from '#server/platform/files.ts';
import { fileBytes } from '../file-bytes.ts';
import { defineFirmRecords } from '../firm-records.ts';
import { letterheadOf } from '../papers.ts';

export type Site = PublicSite & { siteId: string; slug: string; tenantId: string };

/** A firm has one at most. */
export const sites = defineFirmRecords<Site, 'siteId'>('site', 'siteId', 'slug', 'customDomain');
export const siteCopies = defineFirmRecords<SiteCopy & { website: Website }, 'copyId'>('site copy', 'copyId');
export const blogPosts = defineFirmRecords<BlogPost, 'postId'>('blog post', 'postId', 'slug');

// The rule answers false for posts that are not scheduled, which asks for no change to them.
restoreAtRest(blogPosts, ({ status }) => status === 'scheduled' && ({ status: 'draft' } as const));

export const siteOf = (context: TenantContext): Site | undefined => sites.list(context)[0];

/**
 * The name comes from the branding, then from the first line of the letterhead. The stored website
 * is spread last, so its own tagline wins over the branding's, which only fills a gap.
 */
export function websiteOf(context: TenantContext, site = siteOf(context)): Website {
  const { title = letterheadOf(context)[0] ?? '', tagline } = site?.branding ?? {};
  return wholeWebsite({ ...(tagline && { tagline }), ...site?.website }, title);
}

/** Sealed and not stored, since a read hands it out. */
export function previewToken({ secrets, tenantId }: TenantContext): string {
  // Three words parted by spaces: the purpose, the end of validity in milliseconds an hour from
  // now, and the firm.
  return secrets.seal(`site-preview ${now().getTime() + HOUR_MS} ${tenantId}`);
}

export function previewedTenant({ secrets }: Services, token = ''): string | undefined {
  try {
    const [purpose, expiresAt, tenantId] = secrets.open(token).split(' ');
    // The purpose keeps a text sealed for another use from passing as a preview token. An expiry
    // that is not a number becomes NaN, for which the comparison is false. A token that cannot be
    // opened ends in the catch and gives undefined as well.
    return purpose === 'site-preview' && Number(expiresAt) > now().getTime() ? tenantId : undefined;
  } catch {
    return undefined;
  }
}

export function storeAsset(
  context: TenantContext,
  { filename, dataBase64 }: { filename: string; dataBase64: string },
): string {
  return storePicture(context, { name: filename, bytes: fileBytes(dataBase64) }).url;
}
