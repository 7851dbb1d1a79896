/*
 * Shows one document of the shop: the order form until there is a purchase, then the purchase
 * itself. The chosen slug picks the template out of the loaded shop. The form gathers the
 * interview's answers and the buyer's details, checks them, has the server check the email
 * address, and creates a job. The saved job goes to keepPurchase, and the page changes over once
 * `purchase` holds a value.
 */
import { ArrowLeft } from 'lucide-preact';
import { useLayoutEffect } from 'preact/hooks';
import { type Answers, type DocTemplate, normalizePhoneDigits, type PublicJob } from '#contract/attorneys/shop/shop.ts';
import { isEmailAddress } from '#contract/email-address.ts';
import { lang } from '#core/language.ts';
import { formatMoney } from '#core/money.ts';
import { askOnce } from '#core/saves/save.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Card } from '#ui/display/card.tsx';
import { keepForm } from '#ui/form/form-draft.tsx';
import { FieldSet } from '#ui/form/form-layout.tsx';
import { Form, SubmitButton } from '#ui/form/form.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { CheckboxField } from '#ui/form/tick-field.tsx';
import { useForm } from '#ui/form/use-form.ts';
import { Row, Stack } from '#ui/screen/layout.tsx';
import { Interview } from '../shop/interview.tsx';
import { disclaimerText, docTemplateDescription, docTemplateTitle } from '../shop/template-words.ts';
import { PurchaseView } from './purchase-view.tsx';
import { chosenSlug, keepPurchase, purchase, selectTemplate, shop, shopApi, slugOf } from './shop-state.ts';

interface Lead {
  answers: Answers;
  isAcknowledged: boolean;
  name: string;
  email: string;
  phone: string;
}

/**
 * Looked up by the template's country; OrderForm has the number for a country that is not listed.
 */
const EXAMPLE_NUMBERS: Partial<Record<string, string>> = { KE: '+254 712 345 678', RW: '+250 788 123 456' };

/**
 * Ends in one of three ways: the failed reply of the address check, a message for an address that
 * is refused, or the reply to the new job. The address is checked first, so a refused one creates
 * no job.
 */
async function createJobFromLead(tenantId: string, { templateId, jurisdiction }: DocTemplate, lead: Lead) {
  const email = lead.email.trim();
  const checked = await shopApi.call('GET /auth/validate-email', { query: { email } });
  if (!checked.ok) return checked;
  // An address that has an account with us buys like any other.
  if (checked.data.ok === false && checked.data.reason !== 'taken')
    return lang(
      'This e-mail address cannot be used. Check it, or use another.',
      'Barua pepe hii haiwezi kutumika. Ikague, au tumia nyingine.',
    );
  // Nobody has paid for the first document: what was corrected in it is another one.
  return askOnce(() =>
    shopApi.call('POST /attorneys/public/doc-jobs', {
      body: {
        tenantId,
        templateId,
        mode: 'diy_download',
        submitterName: lead.name.trim(),
        submitterEmail: email,
        submitterPhone: normalizePhoneDigits(lead.phone, jurisdiction || 'TZ'),
        answers: lead.answers,
        disclaimerAck: true,
      },
    }),
  );
}

function OrderForm({ template, tenantId }: { template: DocTemplate; tenantId: string }) {
  // createJobFromLead falls back to the same country. The two must agree, or a number accepted
  // here would be normalized there by another country's rules.
  const country = template.jurisdiction || 'TZ';
  const example = EXAMPLE_NUMBERS[country] ?? '+255 712 345 678';
  const form = useForm<Lead, PublicJob>({
    initial: { answers: {}, isAcknowledged: false, name: '', email: '', phone: '' },
    // An entry is false when its field is in order and a message when it is not. The phone is
    // tested by normalizing it: an empty result means that no usable number was typed. With 'RW'
    // as the country, the message quotes +250 788 123 456.
    validate: ({ isAcknowledged, name, email, phone }) => ({
      name: !name.trim() && lang('Enter your name.', 'Weka jina lako.'),
      email: !isEmailAddress(email.trim()) && lang('Enter a valid e-mail address.', 'Weka barua pepe sahihi.'),
      phone:
        !normalizePhoneDigits(phone, country) &&
        lang(`Enter a mobile number such as ${example}.`, `Weka namba ya simu kama ${example}.`),
      isAcknowledged: !isAcknowledged && lang('Tick this to go on.', 'Weka alama hapa ili kuendelea.'),
    }),
    submit: (lead) => createJobFromLead(tenantId, template, lead),
    // Kept trimmed, just as it was sent with the job, because the calls for payment and download
    // send this email along with the job's id.
    onSaved: (job, { email }) => keepPurchase(job, email.trim()),
    failure: lang('Your document could not be prepared. Try again.', 'Waraka wako haukuandaliwa. Jaribu tena.'),
  });
  // Runs once for each mount, which is enough because View keys the form by template id: another
  // template mounts a new form with a draft of its own. The returned `stop` is the cleanup when
  // the form goes away.
  useLayoutEffect(() => keepForm(form, `document:${template.templateId}`).stop, []);
  const { fields } = form;
  // A template without a price shows as zero here.
  const footer = (
    <Row justify="between">
      <strong>{formatMoney(template.priceTzs ?? 0)}</strong>
      <SubmitButton of={form}>{lang('Prepare my document', 'Andaa waraka wangu')}</SubmitButton>
    </Row>
  );
  return (
    <Card title={docTemplateTitle(template)} description={docTemplateDescription(template)}>
      <Form form={form} footer={footer}>
        <Interview template={template} answers={fields.answers} />
        <FieldSet legend={lang('How to reach you', 'Mawasiliano yako')}>
          <TextField required wide field={fields.name} label={lang('Your name', 'Jina lako')} />
          <TextField required type="email" field={fields.email} label={WORDS.email()} />
          <TextField
            required
            type="tel"
            field={fields.phone}
            label={lang('Mobile number', 'Namba ya simu')}
            placeholder={example}
          />
        </FieldSet>
        <CheckboxField wide field={fields.isAcknowledged} label={disclaimerText()} />
      </Form>
    </Card>
  );
}

export function View() {
  // Nothing is drawn until the shop has loaded, since both the template and the tenant id come
  // from it.
  const found = shop.data;
  if (!found) return null;
  // This may find nothing, for instance when no document is chosen. A purchase is still shown
  // then, with its template undefined, while the order form is left out because it cannot work
  // without one.
  const template = found.templates.find((one) => slugOf(one) === chosenSlug.value);
  return (
    <Stack class="shop-document">
      <Row>
        <Button variant="ghost" icon={ArrowLeft} onClick={() => selectTemplate()}>
          {lang('All documents', 'Nyaraka zote')}
        </Button>
      </Row>
      {purchase.value ? (
        <PurchaseView {...purchase.value} shop={found} template={template} />
      ) : (
        template && <OrderForm key={template.templateId} template={template} tenantId={found.tenantId} />
      )}
    </Stack>
  );
}
