/*
 * Describes the settings categories of vehicle sales as data: groups of form fields with their
 * defaults, and extra panels for seller marks, payment plans and sent SMS. The settings view finds
 * a category by its key in screens, calls it, builds one form from its groups and places the extra
 * part beneath. Field names double as the keys the values are saved under, so renaming one cuts it
 * off from what is already stored.
 */
import { lang } from '#core/language.ts';
import { fail, succeed } from '#core/requests/request.ts';
import { useResource } from '#core/requests/resource.ts';
import { pageAddress } from '#core/session/landing/page-address.ts';
import { loadTenantContext } from '#documents/letterhead/tenant-context.ts';
import { loadSeller } from '#features/instalments/prints/seller.ts';
import { frequencies } from '#features/instalments/schedule-terms.ts';
import { PicturePreview } from '#features/workspace-images/picture-preview.tsx';
import { LinkButton } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Grid } from '#ui/screen/layout.tsx';
import { choice, longText, number, yesNo } from '../forms/fields.tsx';
import type { SettingsScreens } from '../settings/settings-spec.ts';
import { pricingMethods } from './sales-words.ts';
import { messageFields, SalesSmsLog } from './settings/buyer-sms.tsx';
import { PaymentPlans } from './settings/plans.tsx';

/** Contracts and receipts carry the signature and the seal of the company's invoices. */
function SellerMarks() {
  // The tenant context is checked first. When it could not be read the resource fails, because
  // going on to loadSeller could present a company that has a signature and seal as having none.
  const seller = useResource(async () => {
    const { isUnread } = await loadTenantContext();
    return isUnread ? fail('') : succeed(await loadSeller());
  });
  const empty = lang('Not saved yet', 'Bado haijahifadhiwa');
  // The marks are only displayed here and are changed in the Templates tab, so the signature card
  // carries a link there instead of an upload control.
  const change = (
    <LinkButton size="small" href={pageAddress('/settings/?tab=templates')}>
      {lang('Change in Templates', 'Badili kwenye Violezo')}
    </LinkButton>
  );
  return (
    <Loaded resource={seller}>
      {({ signatureUrl, signatureName, sealUrl }) => (
        <Grid>
          <Card title={lang('Seller signature', 'Sahihi ya muuzaji')} description={signatureName} actions={change}>
            <PicturePreview shape="signature" address={signatureUrl} alt={lang('signature', 'sahihi')} empty={empty} />
          </Card>
          <Card title={lang('Company seal', 'Muhuri wa kampuni')}>
            <PicturePreview shape="seal" address={sealUrl} alt={lang('seal', 'muhuri')} empty={empty} />
          </Card>
        </Grid>
      )}
    </Loaded>
  );
}

/**
 * Each entry is a function, so its lang calls and option lists run when the category is drawn and
 * not once at import. The keys must equal the category ids used by the settings view; an id
 * without an entry here draws nothing.
 */
export const screens: SettingsScreens = {
  // Defaults for new schedules: monthly, 12 instalments and a 20% minimum deposit. The count must
  // be whole and at least 1, as a schedule of zero instalments has nothing to collect. Pricing
  // choices come from pricingMethods, so a method added to that list also appears here. The
  // pricing method has no initial value of its own.
  schedule: () => ({
    groups: [
      {
        name: lang('Instalments', 'Marejesho'),
        fields: [
          choice('defaultFrequency', lang('Usual frequency', 'Mzunguko wa kawaida'), frequencies.options(), {
            initial: 'monthly',
          }),
          number('defaultInstallmentCount', lang('Usual number of instalments', 'Idadi ya kawaida ya marejesho'), {
            initial: 12,
            min: 1,
            whole: true,
          }),
        ],
      },
      {
        name: lang('Price and deposit', 'Bei na malipo ya awali'),
        fields: [
          choice(
            'defaultPricingMethod',
            lang('Usual pricing method', 'Njia ya kawaida ya bei'),
            pricingMethods.options(),
          ),
          number('minimumDepositPercent', lang('Minimum deposit', 'Kiwango cha chini cha malipo ya awali'), {
            initial: 20,
            max: 100,
            suffix: '%',
          }),
        ],
      },
    ],
  }),
  // A number field left empty is saved as 0, not as its initial value. That matters most for
  // defaultAfterDays: clearing it does not restore 90 days but stores 0, which its hint defines as
  // never. The late fee starts at 0%, so a company has to enter a percentage before there is one
  // to charge.
  recovery: () => ({
    groups: [
      {
        name: lang('Late payment & recovery', 'Ucheleweshaji na urejeshaji'),
        fields: [
          number('lateFeePercent', lang('Late fee', 'Ada ya kuchelewa'), {
            initial: 0,
            max: 100,
            suffix: '%',
            hint: lang(
              'Charged once on a late instalment, for contracts made from now on.',
              'Hutozwa mara moja kwa rejesho lililochelewa, kwa mikataba mipya.',
            ),
          }),
          number('lateFeeGraceDays', lang('Days of grace', 'Siku za neema'), { initial: 3, max: 365, whole: true }),
          number('defaultAfterDays', lang('Days late until default', 'Siku hadi mkataba ukiukwe'), {
            initial: 90,
            whole: true,
            hint: lang('0 for never.', 'Weka 0 ili mkataba usikiukwe kamwe.'),
          }),
          number('repossessionNoticeDays', lang('Days of repossession notice', 'Siku za notisi ya kurejesha chombo'), {
            initial: 14,
            whole: true,
          }),
        ],
      },
    ],
  }),
  // The company's clause is limited to 400 characters. The witness space starts switched on, while
  // the guarantor rule is given no initial value. SellerMarks is passed as extra because the
  // signature and seal are not among the values this form saves.
  contract: () => ({
    groups: [
      {
        name: lang('Contract wording', 'Maneno ya mkataba'),
        fields: [longText('contractTerms', lang('Your own clause', 'Kifungu chako'), { maxLength: 400 })],
      },
      {
        name: lang('Who signs', 'Wanaosaini'),
        fields: [
          yesNo('requireGuarantor', lang('Every contract needs a guarantor', 'Kila mkataba unahitaji mdhamini')),
          yesNo('contractWitness', lang('Leave room for a witness', 'Acha nafasi ya shahidi'), { initial: true }),
        ],
      },
    ],
    extra: <SellerMarks />,
  }),
  // With no groups the settings view draws no form or save button here. PaymentPlans keeps plans
  // as records of their own, with their own requests.
  plans: () => ({ extra: <PaymentPlans /> }),
  sms: () => ({
    groups: [{ name: lang('Buyer SMS', 'SMS kwa wanunuzi'), fields: messageFields() }],
    extra: <SalesSmsLog />,
  }),
};
