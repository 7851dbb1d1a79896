/*
 * Shows the store's pages in a table, with a footer switch on each row and actions to edit,
 * preview and delete. The rows come from one shared list resource, and the changes made here go
 * out through runRequest, which is given the words for success and failure. The forms live in a
 * separate module that is loaded when one is asked for.
 */
import { Sparkles } from 'lucide-preact';
import type { StorePage } from '#contract/ecommerce/records.ts';
import { getStorefrontPath } from '#contract/ecommerce/store-address.ts';
import { lang } from '#core/language.ts';
import { failureText } from '#core/requests/request.ts';
import { useFresh } from '#core/requests/resource.ts';
import { openAnsweredPage } from '#ui/actions/answered-page.ts';
import { runRequest } from '#ui/actions/run-request.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { SwitchField } from '#ui/form/tick-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, codeColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { buttonFor } from '../actions.ts';
import { storeData, storeSetup } from '../store-data.ts';
import { publicationLook, STORE_WORDS } from '../store-words.ts';

const pages = storeData.list('GET /ecommerce/pages', 'pages?');

/**
 * Loaded on demand, so the form code is not fetched with the list. Repeated calls get the same
 * module, which is how the remembered AI request survives from one dialog to the next.
 */
const dialogs = () => import('./page-dialogs.tsx');

/**
 * Opens the page at its public address. The slug is checked first because without one there is
 * nothing to open, and the store setup need not be loaded.
 */
async function previewPage({ slug }: StorePage) {
  if (!slug) return toast(lang('No address', 'Haina anwani'), 'error');
  const setup = await storeSetup.load();
  if (!setup.ok) return toast(failureText(setup), 'error');
  // A setup without a store gives an empty object here, so both names are undefined and the user
  // is told to publish first.
  const { custom_domain: domain, store_slug: storeSlug } = setup.data.store ?? {};
  // A custom domain wins over the store's own path. The result is joined directly to "pages/", so
  // it has to end in a slash, which the domain branch adds itself.
  const home = domain ? `https://${domain}/` : storeSlug && getStorefrontPath(storeSlug);
  if (!home) return toast(lang('Publish your store first', 'Chapisha duka lako kwanza'), 'error');
  // The slug is encoded so that it stays a single path segment: "a/b" becomes "a%2Fb".
  return openAnsweredPage(`${home}pages/${encodeURIComponent(slug)}`);
}

/**
 * Sends the footer setting alone, so the page's title, content and publication are not part of the
 * request. The field goes out as showInFooter, though the row is read by show_in_footer.
 */
function putInFooter({ page_id: pageId }: StorePage, showInFooter: boolean) {
  return runRequest({
    request: () => storeData.call('PUT /ecommerce/pages/:pageId', { params: { pageId }, body: { showInFooter } }),
    success: showInFooter
      ? lang('Now in footer', 'Sasa upo chini ya duka')
      : lang('Removed from footer', 'Umeondolewa chini ya duka'),
    failure: lang('Failed to update', 'Imeshindwa kusasisha'),
  });
}

function deletePage({ page_id: pageId }: StorePage) {
  return runRequest({
    confirm: { message: lang('Delete this page?', 'Futa ukurasa huu?'), danger: true },
    request: () => storeData.call('DELETE /ecommerce/pages/:pageId', { params: { pageId }, bare: true }),
    success: lang('Page deleted', 'Ukurasa umefutwa'),
    failure: lang('Failed to delete page', 'Imeshindwa kufuta ukurasa'),
  });
}

/**
 * The switch takes its position from the row and keeps none of its own here. Only true shows as
 * on, so a page without the field shows as off.
 */
function footerSwitch(page: StorePage) {
  return (
    <SwitchField
      label={lang('Show in store footer', 'Onyesha chini ya duka')}
      value={page.show_in_footer === true}
      onChange={(isOn) => putInFooter(page, isOn)}
    />
  );
}

export function View() {
  useFresh(pages);
  return (
    <Screen
      id="tab-pages"
      title={STORE_WORDS.pages()}
      mainAction={buttonFor('ecAddPage')}
      moreActions={[
        {
          label: lang('AI Page', 'Ukurasa wa AI'),
          icon: Sparkles,
          // The void drops the promise of askForAiPage, so this action ends once the form module
          // has loaded and does not wait for the page to be written.
          run: async () => void (await dialogs()).askForAiPage(),
        },
      ]}
    >
      <RecordList<StorePage>
        source={pages}
        rowKey={(page) => page.page_id}
        empty={lang(
          'No pages yet. Click "+ Add Page" to create one.',
          'Bado hakuna kurasa. Bofya "+ Ongeza Ukurasa" kuunda mmoja.',
        )}
        columns={[
          textColumn(lang('Title', 'Kichwa'), (page) => page.title || page.name, { strong: true }),
          { ...codeColumn(STORE_WORDS.slug(), (page) => page.slug), phone: 'hidden' },
          badgeColumn(WORDS.status(), (page) => publicationLook(page.is_published === true)),
          { header: lang('Footer', 'Chini ya duka'), cell: footerSwitch, phone: 'wide' },
        ]}
        rowActions={(page) => [
          { label: WORDS.edit(), run: async () => void (await forDialog(dialogs()))?.editPage(page) },
          { label: lang('Preview', 'Angalia'), run: () => previewPage(page) },
          { label: WORDS.delete(), danger: true, run: () => deletePage(page) },
        ]}
      />
    </Screen>
  );
}
