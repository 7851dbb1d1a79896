/*
 * Shows the catalogue of hosting packages as cards and places an order for one. A domain found
 * free on the domains screen arrives in the section query and fills in the order form, already
 * marked for registration. After the order is placed, the member is taken to billing, where its
 * invoice can be paid.
 */
import type { HostingPackage } from '#contract/hosting/account-requests.ts';
import { lang } from '#core/language.ts';
import { sectionQuery, showSection } from '#core/page-navigation.ts';
import { askOnce } from '#core/saves/save.ts';
import { worded } from '#features/hosting-billing/api-error.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { Text } from '#ui/display/text.tsx';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { openFormDialog } from '#ui/form/form-dialog.tsx';
import { SelectField } from '#ui/form/select-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { Grid, Stack } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { byMember, hosting } from './account.ts';
import { descriptionFeatures, packageIdOf, packages, packageTypes, priceOptions } from './packages.ts';

/**
 * The prices are worked out once, for both the choices and the first selection. They come sorted,
 * so the first is the cheapest cycle and starts selected.
 */
function buy(offer: HostingPackage) {
  const prices = priceOptions(offer);
  const searched = sectionQuery.value.get('domain') ?? '';
  void openFormDialog({
    title: offer.name,
    size: 'small',
    submitLabel: lang('Place order', 'Weka oda'),
    initial: {
      billingCycle: prices[0]?.value ?? '',
      domainName: searched,
      // Only whoever has found a free domain wants to buy it.
      registers: searched !== '',
    },
    // `registers` is taken out because the server gets it as domainType and not under its own
    // name. The remaining fields are spread before domainName, so the cleaned name replaces the
    // typed one: " Shop.CO.TZ " is sent as "shop.co.tz". Reversing that order would send the raw
    // text.
    submit({ registers, ...order }) {
      const body = {
        ...byMember(),
        ...order,
        domainName: order.domainName.trim().toLowerCase(),
        productId: packageIdOf(offer),
        domainType: registers ? 'register' : 'owndomain',
      };
      // Nobody has paid for the first order: with another domain it is another one.
      return worded(askOnce(() => hosting.call('POST /web-hosting/orders', { body })));
    },
    success: lang('Order placed — pay its invoice under Billing', 'Oda imewekwa — lipa ankara yake kwenye Malipo'),
    // Matches the success message, which tells the member to pay under Billing.
    onSaved: () => showSection('billing'),
    body: ({ fields }) => (
      <>
        <SelectField field={fields.billingCycle} label={WORDS.price()} options={prices} />
        <TextField field={fields.domainName} label={lang('Domain', 'Kikoa')} required />
        <CheckboxField
          field={fields.registers}
          label={lang('Register this domain for me: its price is added', 'Nisajilie kikoa hiki: bei yake inaongezwa')}
        />
      </>
    ),
  });
}

/**
 * Without a cycle priced above zero there is no cheapest one: the card shows a dash and has no
 * order button, so from here the order form always opens with at least one price to choose.
 */
function Offer({ offer }: { offer: HostingPackage }) {
  const [cheapest] = priceOptions(offer);
  return (
    <Card
      title={offer.name}
      description={offer.type && packageTypes.label(offer.type.toLowerCase())}
      footer={cheapest && <Button onClick={() => buy(offer)}>{lang('Order', 'Agiza')}</Button>}
    >
      <Stack gap="small">
        <Text strong size="large">
          {cheapest?.label ?? '—'}
        </Text>
        {descriptionFeatures(offer.description).map((feature) => (
          <div key={feature}>✓ {feature}</div>
        ))}
      </Stack>
    </Card>
  );
}

export function View() {
  return (
    <Screen title={lang('Buy', 'Nunua')}>
      <Loaded resource={packages} failed={lang('Could not load packages', 'Imeshindwa kupakia vifurushi')}>
        {(offers) => (
          <Grid columns={3}>
            {offers.map((offer) => (
              <Offer key={packageIdOf(offer)} offer={offer} />
            ))}
          </Grid>
        )}
      </Loaded>
    </Screen>
  );
}
