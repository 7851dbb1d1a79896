/*
 * Renders the legal shop screen, with a queue of client requests and a list of document templates
 * behind two tabs. The tab comes from the section query parameter, so switching goes through
 * navigation instead of local state. The header offers the public shop's address, a copy of its
 * link and a form for its settings, all resting on the publicSite resource. Changes to templates
 * and to the site require 'diy.write'.
 */
import { Copy, ExternalLink, Globe, Plus } from 'lucide-preact';
import { type DocJob, type DocTemplate, isOpenJob, jobMoves } from '#contract/attorneys/shop/shop.ts';
import type { PublicSite } from '#contract/attorneys/website/site.ts';
import { isOpenTo } from '#contract/status-actions.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { openExternal } from '#core/outside-text/safe-url.ts';
import { sectionQuery, showSection } from '#core/page-navigation.ts';
import { mapResult } from '#core/requests/request.ts';
import { tenantId } from '#core/session/session-store.ts';
import { publicOrigin } from '#core/surface/public-origin.ts';
import { copyLink } from '#ui/actions/copy-text.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { editedSettings } from '#ui/form/edited-record.ts';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Tabs } from '#ui/screen/tabs.tsx';
import { amountColumn, badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { may } from '../access.ts';
import { EVERY_FIGURE } from '../figures/every-figure.ts';
import { firm } from '../firm-data.ts';
import { firmFailure } from '../firm-failures.ts';
import { FirmScreen } from '../firm-screen.tsx';
import { textsToSend } from '../form-values.ts';
import { shownName } from '../labels/human-label.ts';
import { countries } from '../labels/terms.ts';
import { AddressFields } from '../website/address-fields.tsx';
import { publicSite } from '../website/site-data.ts';
import { jobActions, openJobDrawer } from './job-drawer.tsx';
import { docJobs, docTemplates, jobStatuses } from './shop-data.ts';
import { openTemplateForm, saveTemplate } from './template-form.tsx';
import { docTemplateDescription, docTemplateTitle } from './template-words.ts';

/**
 * Picks the best address available, in order: the custom domain, the slug under the shop domain,
 * then the shared public page with the tenant in the query. The last needs no site settings, so an
 * empty site still gets a working form of address.
 */
function publicCatalogUrl({ customDomain, status, slug, tenantId: owner = tenantId() }: PublicSite): string {
  // A custom domain counts only while the site is live. The scheme and one trailing slash are cut
  // off first, so a domain stored with or without them gives the same result.
  if (customDomain && status === 'live')
    return `https://${customDomain.replace(/^https?:\/\//, '').replace(/\/$/, '')}/`;
  // Needs both a slug and a shop domain in the deployment; unlike the custom domain, it does not
  // look at the status.
  if (slug && deployment.legalShopDomain) return `https://${slug}.${deployment.legalShopDomain}/attorneys/public/`;
  return `${publicOrigin()}/attorneys/public/?tenantId=${encodeURIComponent(owner)}`;
}

const siteWord = () => lang('Public document site', 'Tovuti ya nyaraka');

/**
 * Flattens the nested branding into plain fields for the form. The submit handler puts title and
 * tagline back under branding.
 */
const siteValues = ({ slug = '', status = 'draft', customDomain = '', branding = {} }: PublicSite) => ({
  slug,
  status,
  customDomain,
  title: branding.title ?? '',
  tagline: branding.tagline ?? '',
});

/**
 * Unwraps the reloaded response to the bare site, with an empty object when there is none, so it
 * has the same shape as the site the form was opened with.
 */
const readSite = async () =>
  mapResult(await publicSite.reload({ quietly: true }), ({ site }): PublicSite => site ?? {});

function openSiteForm(site: PublicSite) {
  return openFormDialog({
    title: siteWord(),
    initial: siteValues(site),
    record: editedSettings(readSite, site, siteValues),
    // Once title and tagline are taken out, the rest is slug, status and customDomain, which are
    // sent at the top level of the body.
    submit: ({ title: name, tagline: line, ...address }) =>
      firm.call('PATCH /attorneys/public-sites', {
        body: { ...address, branding: textsToSend({ title: name, tagline: line }) },
      }),
    success: lang('Public site saved', 'Tovuti imehifadhiwa'),
    failure: firmFailure(),
    body: ({ fields }) => (
      <>
        <TextField field={fields.title} label={lang('Firm name', 'Jina la kampuni')} />
        <TextField field={fields.tagline} label={lang('Tagline', 'Kaulimbiu')} />
        <AddressFields fields={fields} />
      </>
    ),
  });
}

function Queue() {
  return (
    <RecordList<DocJob>
      source={docJobs}
      rowKey={(job) => job.jobId}
      empty={lang('No client requests yet', 'Bado hakuna maombi ya wateja')}
      filters={[
        {
          label: WORDS.status(),
          all: lang('All', 'Yote'),
          initial: 'open',
          options: [
            { value: 'open', label: lang('Open', 'Yanayosubiri') },
            { value: 'payment', label: lang('Awaiting payment', 'Yanasubiri malipo') },
            { value: 'done', label: lang('Done', 'Yaliyokamilika') },
          ],
          // Payment cuts across the other two choices, so one job can appear under both 'open' and
          // 'payment'. For those two, the job's openness is compared with the choice: picking
          // 'done' makes the right side false and so keeps the jobs that aren't open.
          matches: (job, choice) =>
            choice === 'payment'
              ? job.status === 'awaiting_payment' || isOpenTo<DocJob>(jobMoves.pay, job)
              : isOpenJob(job) === (choice === 'open'),
        },
      ]}
      columns={[
        textColumn(lang('Document', 'Waraka'), (job) => shownName(job.templateName), { strong: true }),
        textColumn(lang('Client', 'Mteja'), (job) => job.clientName ?? job.submitterName),
        dateColumn(WORDS.date(), (job) => job.createdAt),
        badgeColumn(WORDS.status(), (job) => jobStatuses.look(job.status)),
      ]}
      rowActions={jobActions}
      onRowClick={(job) => void openJobDrawer(job)}
    />
  );
}

/**
 * Gives false without the permission, which the callers pass on as an absent action.
 */
const addTemplate = () =>
  may('diy.write') && { label: lang('Add template', 'Ongeza kiolezo'), icon: Plus, run: () => void openTemplateForm() };
/**
 * Uses || so that an empty jurisdiction falls back to 'TZ' just as a missing one does.
 */
const countryOf = (template: DocTemplate) => template.jurisdiction || 'TZ';

/**
 * Visibility is read as active === false throughout, so a template with no active value counts as
 * shown, in the filter, the badge and the row action alike.
 */
function Templates() {
  const [shownWord, hiddenWord] = [lang('Active', 'Kinaonekana'), lang('Hidden', 'Kimefichwa')];
  const toggle = (template: DocTemplate) =>
    runRequest({
      // Saves the full template with one property flipped: false becomes true, while true or
      // undefined becomes false.
      request: () => saveTemplate({ ...template, active: template.active === false }),
      failure: firmFailure(),
    });
  return (
    <RecordList<DocTemplate>
      source={docTemplates}
      rowKey={(template) => template.templateId}
      searchText={(template) => [
        template.title,
        template.slug,
        template.description,
        countryOf(template),
        template.priceTzs,
      ]}
      empty={lang('No templates yet', 'Bado hakuna violezo')}
      emptyAction={addTemplate()}
      filters={[
        {
          label: lang('Show', 'Onyesha'),
          all: lang('All', 'Vyote'),
          options: [
            { value: 'active', label: shownWord },
            { value: 'hidden', label: hiddenWord },
            ...countries.options().map(({ value, label }) => ({ value: `j:${value}`, label })),
          ],
          // Gives each template two tags and checks whether the choice is one of them. A visible
          // template with no jurisdiction has ['j:TZ', 'active'], so it matches that country and
          // 'active'. The 'j:' prefix must be the same here and in the options.
          matches: (template, choice) =>
            [`j:${countryOf(template)}`, template.active === false ? 'hidden' : 'active'].includes(choice),
        },
      ]}
      columns={[
        textColumn(lang('Template', 'Kiolezo'), docTemplateTitle, { strong: true, detail: docTemplateDescription }),
        textColumn(lang('Jurisdiction', 'Nchi'), (template) => countries.label(countryOf(template))),
        amountColumn(WORDS.price(), (template) => template.priceTzs ?? 0),
        badgeColumn(WORDS.status(), ({ active }) =>
          active === false ? { label: hiddenWord } : { label: shownWord, tone: 'success' },
        ),
      ]}
      rowActions={(template) =>
        may('diy.write')
          ? [
              { label: WORDS.edit(), run: () => void openTemplateForm(template) },
              {
                label: template.active === false ? lang('Show', 'Onyesha') : lang('Hide', 'Ficha'),
                run: () => toggle(template),
              },
            ]
          : []
      }
    />
  );
}

export function View() {
  // Any value other than 'templates', or none, shows the queue.
  const tab = sectionQuery.value.get('section') === 'templates' ? 'templates' : 'queue';
  const title = lang('Legal shop', 'Duka la sheria');
  // Stays undefined until the resource has data, but becomes an empty object when the data has no
  // site. That difference lets the shop menu appear for a firm that hasn't set up a site, though
  // not before loading.
  const site = publicSite.data && (publicSite.data.site ?? {});
  const address = site && publicCatalogUrl(site);
  // An address exists only when site does, so this check also guarantees that openSiteForm
  // receives a site.
  const shopActions = address
    ? [
        { label: lang('Open the shop', 'Fungua duka'), icon: ExternalLink, run: () => openExternal(address) },
        {
          label: lang('Copy link', 'Nakili kiungo'),
          icon: Copy,
          run: () => copyLink(address, lang('Link copied', 'Kiungo kimenakiliwa')),
        },
        may('diy.write') && { label: siteWord(), icon: Globe, run: () => void openSiteForm(site) },
      ]
    : [];
  return (
    <FirmScreen
      section="diy"
      figures={EVERY_FIGURE}
      title={title}
      description={lang('Documents that clients order online', 'Nyaraka ambazo wateja huagiza mtandaoni')}
      moreActions={[
        addTemplate(),
        site && { label: lang('Public shop', 'Duka la mtandaoni'), icon: Globe, actions: shopActions },
      ]}
    >
      <Tabs
        label={title}
        value={tab}
        onChange={(section) => showSection('diy', { section })}
        options={[
          { value: 'queue', label: lang('Client requests', 'Maombi ya wateja') },
          { value: 'templates', label: lang('Document templates', 'Violezo vya nyaraka') },
        ]}
      />
      {tab === 'queue' ? <Queue /> : <Templates />}
    </FirmScreen>
  );
}
