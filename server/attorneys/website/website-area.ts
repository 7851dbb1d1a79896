/*
 * Serves the editor of a firm's own website. Saving, taking a theme and restoring a copy all end
 * in storeSite, which keeps the previous state as a revision before it overwrites the site. An AI
 * design is different: it is stored only as a copy, which the restore route can later apply. The
 * routes that change or generate something ask for the diy.write right.
 */
import * as v from 'valibot';
import { firmRoles } from '#contract/attorneys/practice-roles.ts';
import { slugify, type Website } from '#contract/attorneys/website/site.ts';
import { THEME_CATALOG, themeById, withTheme } from '#contract/attorneys/website/themes.ts';
import { inBoth } from '#contract/both-languages.ts';
import { longText, optionalLongText, optionalText, requiredName, shortText } from '#contract/field-shapes.ts';
import { askModel } from '#server/outside/language-model.ts';
import { defineArea } from '#server/platform/area.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { refuse } from '#server/platform/refuse.ts';
import { safeArticle } from '#server/platform/safe-article.ts';
import { serve } from '#server/platform/serve.ts';
import { FIRM_AREA } from '../firm-records.ts';
import { pictureInput, siteInput } from './site-input.ts';
import { previewToken, type Site, siteCopies, siteOf, sites, storeAsset, websiteOf } from './site-records.ts';
import { paintCover, suggestDesign, writeCopy, writePage } from './writer-rules.ts';

/**
 * Counts only copies without a kind; theme forks and AI designs are neither counted nor removed.
 */
const MOST_REVISIONS = 20;

/**
 * The firm's own record is no obstacle, so a site can be saved again under the slug or domain that
 * it already has.
 */
function isTaken(context: TenantContext, match: { slug: string } | { customDomain: string }): boolean {
  return sites.acrossTenants(context, match).some(({ tenantId }) => tenantId !== context.tenantId);
}

/**
 * The trim comes after the cut, because cutting at 50 characters can leave a hyphen at the end. If
 * 'amani-law' is taken, the next tries are 'amani-law-2' and 'amani-law-3'. The number is added
 * after the cut, so it is never cut off itself.
 */
function freeSlug(context: TenantContext, name: string, count = 1): string {
  const slug = `${slugify(name).slice(0, 50).replaceAll(/^-|-$/gu, '')}${count > 1 ? `-${count}` : ''}`;
  return isTaken(context, { slug }) ? freeSlug(context, name, count + 1) : slug;
}

/**
 * Copies the website as it is stored at this moment, so it must run before the update.
 */
function keepRevision(context: TenantContext, label: string): void {
  siteCopies.insert(context, { label, website: websiteOf(context) });
  const revisions = siteCopies.list(context, {}, { descending: true }).filter(({ kind }) => !kind);
  // With 21 revisions in descending order, the slice holds just the last one, which is removed.
  for (const { copyId } of revisions.slice(MOST_REVISIONS)) siteCopies.remove(context, copyId);
}

/**
 * Stores the whole website and derives the branding from it, so that the two agree. The label
 * names the revision of the state being replaced, not the new state.
 */
function storeSite(context: TenantContext, revisionLabel: string, website: Website, changes: Partial<Site> = {}): Site {
  const stored = siteOf(context);
  const { firmName: title, tagline, primaryColor, logoUrl } = website;
  // The changes are spread first, so the slug worked out below them wins. An empty or missing slug
  // keeps the stored one, and only a firm without any gets a fresh one. Page HTML passes through
  // safeArticle on each store, restored copies included.
  const site = {
    ...changes,
    slug: changes.slug || stored?.slug || freeSlug(context, title),
    branding: { title, tagline, primaryColor, logoUrl },
    website: {
      ...website,
      pages: website.pages.map((page) => ({ ...page, contentHtml: safeArticle(page.contentHtml ?? '') })),
    },
  };
  // The defaults stand before the spread, so a status or domain that was sent replaces them. A
  // first site has no earlier state and therefore no revision.
  if (!stored) return sites.insert(context, { status: 'draft', customDomain: '', ...site });
  keepRevision(context, revisionLabel);
  return sites.update(context, stored.siteId, site);
}

/** The shop's short form sends no website: the stored one stays, under the name and tagline given. */
function saveSite(context: TenantContext, { website, branding, ...address }: v.InferOutput<typeof siteInput>): Site {
  const { slug, customDomain } = address;
  // An empty slug or domain is not looked up, since many firms may have none. Both checks come
  // before anything is stored.
  if (slug && isTaken(context, { slug }))
    refuse(409, 'slug_taken', ['Another firm has this site name.', 'Kampuni nyingine ina jina hili la tovuti.']);
  if (customDomain && isTaken(context, { customDomain }))
    refuse(409, 'domain_taken', ['Another firm has this domain.', 'Kampuni nyingine ina kikoa hiki.']);
  const stored = websiteOf(context);
  const renamed = {
    ...stored,
    firmName: branding.title ?? stored.firmName,
    tagline: branding.tagline ?? stored.tagline,
  };
  // A website that was sent replaces the stored one entirely, and the branding sent with it has no
  // effect, because storeSite takes the branding from the website.
  return storeSite(context, inBoth(['Before save', 'Kabla ya kuhifadhi']), website ?? renamed, address);
}

const designInput = v.object({
  mode: v.picklist(['customize', 'suggest', 'generate']),
  prompt: longText,
  firmName: requiredName(inBoth(['Enter a firm name for AI generation.', 'Weka jina la kampuni ili AI iandike.'])),
  attachments: v.pipe(
    v.array(v.object({ name: shortText, role: v.string(), dataBase64: optionalText, text: optionalText })),
    v.maxLength(12),
  ),
  generateImages: v.boolean(),
});

/**
 * Builds a proposal and leaves the live site as it is. Only the mode 'customize' stores anything:
 * the attached pictures and a copy.
 */
function design(
  context: TenantContext,
  { mode, prompt, firmName, attachments, generateImages }: v.InferOutput<typeof designInput>,
) {
  // 'suggest' gives the look alone, 'generate' the texts alone, and 'customize' both. Attachments
  // add their text to the brief; one without text adds only a space, since join treats undefined
  // as empty.
  const answer = askModel(context, [prompt, ...attachments.map(({ text }) => text)].join(' '), (brief) => ({
    website: {
      ...(mode !== 'generate' && suggestDesign(brief)),
      ...(mode !== 'suggest' && writeCopy(brief, firmName)),
    },
  }));
  if (mode !== 'customize') return answer;

  // Takes the first attachment with the role and stores its picture. Without such a file the
  // result is undefined.
  function attached(role: string): string | undefined {
    const { name: filename = '', dataBase64 } = attachments.find((file) => file.role === role) ?? {};
    return dataBase64 && storeAsset(context, { filename, dataBase64 });
  }
  const logoUrl = attached('logo');
  // An attached photo goes first; a cover is painted only when there is none and pictures were
  // asked for.
  const heroImageUrl = attached('photo') ?? (generateImages ? paintCover(context) : undefined);
  // An address is added only when there is one. An undefined logoUrl here would wipe out the
  // firm's present logo in the merge below.
  const website = { ...answer.website, ...(logoUrl && { logoUrl }), ...(heroImageUrl && { heroImageUrl }) };
  // The proposal is laid over the current website, so the copy is complete and a restore needs
  // nothing else.
  siteCopies.insert(context, { label: firmName, kind: 'ai_custom', website: { ...websiteOf(context), ...website } });
  return { ...answer, website };
}

const forkInput = v.object({ themeKey: shortText, firmName: optionalText });
const pageOrder = v.object({ pageType: shortText, firmName: requiredName(), practiceFocus: optionalLongText });
const permission = firmRoles.right('diy.write');

/**
 * Each read of the site makes a new preview token. The list of copies leaves out their websites,
 * which only the restore route reads. Restoring also goes through storeSite, so the state before
 * it becomes a revision and the restore can itself be undone.
 */
export const websiteArea = defineArea({
  ...FIRM_AREA,
  routes: [
    serve('GET /attorneys/public-sites', (context) => {
      const site = siteOf(context);
      return { site: site ? { ...site, previewToken: previewToken(context) } : null };
    }),
    serve('PATCH /attorneys/public-sites', { body: siteInput, permission }, (context) =>
      saveSite(context, context.body),
    ),
    serve('GET /attorneys/firm-themes', () => ({ themes: THEME_CATALOG })),
    serve('POST /attorneys/firm-site-templates/fork', { body: forkInput, permission }, (context) => {
      const theme = themeById(context.body.themeKey);
      const stored = websiteOf(context);
      const website = withTheme({ ...stored, firmName: context.body.firmName || stored.firmName }, theme);
      // The themed website is kept as a copy of its own, and storeSite then keeps the one before
      // it as a revision, so the firm can go back to either.
      siteCopies.insert(context, { label: theme.name, kind: 'theme_fork', website });
      return { site: storeSite(context, inBoth(['Before new template', 'Kabla ya kiolezo kipya']), website) };
    }),
    serve('POST /attorneys/firm-site-templates/design', { body: designInput, permission }, (context) =>
      design(context, context.body),
    ),
    serve('GET /attorneys/firm-site-copies', (context) => ({
      copies: siteCopies.list(context, {}, { descending: true }).map(({ website: _website, ...copy }) => copy),
    })),
    serve('POST /attorneys/firm-site-copies/:copyId/restore', { permission }, (context) => ({
      site: storeSite(context, inBoth(['Snapshot', 'Nakala']), siteCopies.get(context, context.params.copyId).website),
    })),
    serve('POST /attorneys/generate-firm-page', { body: pageOrder, permission }, (context) =>
      askModel(context, context.body, writePage),
    ),
    serve('POST /attorneys/firm-site-assets', { body: pictureInput, permission }, (context) => ({
      url: storeAsset(context, context.body),
    })),
  ],
});
