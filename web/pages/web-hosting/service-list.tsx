/*
 * Lists the hosting services with their dates, price and status, and offers cPanel, an upgrade or
 * the credentials for each. An upgrade first loads the shared package catalogue and opens its form
 * if there is a package to choose. The form then sends the service id, the new package and the
 * billing cycle. The dialog is exported, so it can also be opened for a service found elsewhere.
 */
import type { HostingPackage } from '#contract/hosting/account-requests.ts';
import { cycleOf } from '#contract/hosting/billing.ts';
import type { HostingService } from '#contract/hosting/records.ts';
import { toAmount } from '#contract/money.ts';
import { dotted } from '#core/dotted.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { showSection } from '#core/page-navigation.ts';
import { failureText } from '#core/requests/request.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { cycles, statusLook } from '#features/hosting-billing/terms.ts';
import { WORDS } from '#ui/common-words.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { forDialog } from '#ui/overlay/open-dialog.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import {
  byMember,
  dayOf,
  hosting,
  linkAction,
  panelLinks,
  serviceColumn,
  serviceListProps,
  serviceName,
} from './account.ts';
import { packageIdOf, packages, shortCycles } from './packages.ts';

/** The cycles of an upgrade, each with what the package costs then. */
function cyclesOf({ pricing = {} }: Partial<HostingPackage> = {}) {
  // Takes the last three entries of the shared cycle options, so the order of that list decides
  // what an upgrade offers. The empty defaults let this run before a package is picked, when there
  // are no prices yet.
  return cycles
    .options()
    .slice(-3)
    .map(({ value, label }) => {
      // With a price above zero the amount is passed along to be joined to the cycle's label;
      // otherwise false is passed, and no amount is shown for a cycle the package does not price.
      const price = toAmount(pricing[value]);
      return { value, label: dotted(label, price > 0 && formatMoney(price)) };
    });
}

/**
 * The catalogue is loaded before the form opens, because its packages are the choices. When
 * forDialog gives nothing back, this ends without a message.
 */
export async function upgrade(service: HostingService) {
  const catalogue = await forDialog(packages.load());
  if (!catalogue) return undefined;
  // Keeps the packages of the hosting account type, whatever the case of the letters. A failed
  // load becomes an empty list, so both dead ends share the branch below, and `catalogue.ok` picks
  // between the message of no packages and the reason for the failure.
  const offers = catalogue.ok ? catalogue.data.filter(({ type }) => type?.toLowerCase() === 'hostingaccount') : [];
  if (offers.length === 0)
    return toast(
      catalogue.ok ? lang('No upgrade packages available', 'Hakuna vifurushi vya kupandisha') : failureText(catalogue),
      'error',
    );
  void openFormDialog({
    title: `${lang('Upgrade', 'Pandisha')} "${serviceName(service)}"`,
    size: 'small',
    submitLabel: lang('Upgrade', 'Pandisha'),
    initial: { product: '', newBillingCycle: 'annually' },
    description: lang(
      'WHMCS will generate an upgrade invoice — pay it from the Billing tab. Service stays active during the change.',
      'WHMCS itatoa ankara — ilipe kwenye Malipo. Huduma inaendelea wakati wa mabadiliko.',
    ),
    // The select field holds text, so the chosen "14" is turned back into the number 14 for the
    // request.
    submit: ({ product, newBillingCycle }) =>
      worded(
        hosting.call('POST /web-hosting/services/upgrade', {
          body: { ...byMember(), whmcsServiceId: service.id ?? '', newProductId: Number(product), newBillingCycle },
        }),
      ),
    success: lang('Upgrade queued — check Billing for the invoice', 'Ombi limepokelewa — angalia ankara kwenye Malipo'),
    failure: { opening: lang('Could not upgrade: ', 'Imeshindwa kupandisha: ') },
    // The chosen package is looked up again on each render from the field's current value, so the
    // prices beside the cycles follow the package. Both sides are compared as text, in the same
    // form the options use. Before a choice nothing is found, and the cycles appear without
    // prices.
    body: ({ fields }) => (
      <>
        <SelectField
          field={fields.product}
          label={lang('Package', 'Kifurushi')}
          required
          options={offers.map((offer) => ({ value: String(packageIdOf(offer)), label: offer.name }))}
        />
        <SelectField
          field={fields.newBillingCycle}
          label={lang('Billing cycle', 'Mzunguko wa malipo')}
          options={cyclesOf(offers.find((offer) => String(packageIdOf(offer)) === fields.product.value))}
          hint={lang(
            'At its full price. The invoice asks for the difference until the next due date.',
            'Kwa bei kamili. Ankara itadai tofauti hadi tarehe ya malipo yajayo.',
          )}
        />
      </>
    ),
  });
}

/**
 * In the price column, a billing cycle that cycleOf cannot place is labelled as monthly, so the
 * amount is followed by "/mo" in English.
 */
export function View() {
  return (
    <Screen title={lang('Hosting', 'Hosting')}>
      <RecordList<HostingService>
        {...serviceListProps()}
        columns={[
          serviceColumn(),
          dateColumn(lang('Registered', 'Imesajiliwa'), (service) => dayOf(service.regdate)),
          dateColumn(lang('Next due', 'Malipo yajayo'), (service) => dayOf(service.nextduedate)),
          textColumn(
            WORDS.price(),
            (service) =>
              `${formatMoney(toAmount(service.recurringamount))}/${shortCycles.label(cycleOf(service.billingcycle) ?? 'monthly')}`,
          ),
          badgeColumn(WORDS.status(), (service) => statusLook(service.status)),
        ]}
        rowActions={(service) => [
          linkAction(lang('Open cPanel', 'Fungua cPanel'), panelLinks(service).cpanel),
          { label: lang('Upgrade', 'Pandisha'), run: () => upgrade(service) },
          {
            label: lang('Credentials', 'Taarifa za kuingia'),
            // Passes the service in the query, so the credentials screen starts with that card
            // open and its request under way.
            run: () => showSection('credentials', { service: service.id }),
          },
        ]}
      />
    </Screen>
  );
}
