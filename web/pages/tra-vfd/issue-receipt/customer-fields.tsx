/*
 * Renders the customer name and TIN boxes of the receipt form and checks a TIN on request. Picking
 * a customer writes the name and passes that customer's number to the TIN box, while typing
 * another name passes an empty one through the same fill-in. A check sends the number with the
 * chosen device profile and keeps the verdict together with the number it was asked for. Rendering
 * compares that number with the box to decide whether the verdict still applies.
 */
import { useSignal } from '@preact/signals';
import { useState } from 'preact/hooks';
import type { ServedCustomer } from '#contract/accounting/customer-requests.ts';
import { vxTaxIdLine, vxTaxIdValue } from '#contract/documents/tax-id.ts';
import type { TinCheck } from '#contract/fiscal/device.ts';
import { lang } from '#core/language.ts';
import { isNetworkFailure, mapResult, type Result } from '#core/requests/request.ts';
import { companyData } from '#core/session/company-data.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Text } from '#ui/display/text.tsx';
import type { Fields } from '#ui/form/field.ts';
import { createFillIn } from '#ui/form/fill-in.ts';
import { SuggestField } from '#ui/form/suggest-field.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import type { ReceiptValues } from './receipt-values.ts';

interface Verdict {
  tone: Tone;
  text: string;
}

/**
 * The label takes the first name that is not empty and ends in a dash. Company name, email and
 * phone go into the keywords, so a customer can be found by them though the label shows something
 * else; join turns a missing one into an empty string.
 */
async function loadCustomers() {
  return mapResult(await companyData.rows('GET /accounting/customers', 'customers?'), (customers) =>
    // Older customers have their name in another field.
    customers.map(({ customerId, displayName, customerName, companyName, email, phone, tin }: ServedCustomer) => ({
      value: customerId ?? '',
      label: displayName || customerName || companyName || '—',
      sub: vxTaxIdLine('TIN', tin),
      keywords: [companyName, email, phone].join(' '),
      tin: vxTaxIdValue('TIN', tin),
    })),
  );
}

/**
 * Handles both a failed call and a successful one that found the number not eligible. The second
 * has no error code, so it passes the two code checks and ends at the server's message or the
 * general text.
 */
function refusalText(result: Result<TinCheck>): string {
  if (!result.ok && isNetworkFailure(result)) return lang('TIN check failed.', 'Imeshindwa kukagua TIN.');
  const error = result.ok ? undefined : result.data.error;
  if (error === 'tra_vfd_totalvfd_api_key_required') {
    return lang(
      'Add your TotalVFD API key under Credentials to check TINs.',
      'Weka ufunguo wako wa API wa TotalVFD kwenye Vitambulisho ili kukagua TIN.',
    );
  }
  if (error === 'tra_vfd_provider_not_totalvfd') {
    return lang('TIN check is available on TotalVFD devices only.', 'Ukaguzi wa TIN upo kwa vifaa vya TotalVFD tu.');
  }
  return result.data.message || lang('TIN not found at TRA.', 'TIN haipo TRA.');
}

/**
 * Expects a trimmed number, as an empty string is the one case that is answered without a request.
 */
async function checkTin(profileId: string, tin: string): Promise<Verdict> {
  if (!tin) return { tone: 'danger', text: lang('Enter a TIN first.', 'Weka TIN kwanza.') };
  const result = await companyData.call('POST /tra-vfd/totalvfd/verify-tin', { body: { profileId, tin } });
  if (!result.ok || !result.data.eligible) return { tone: 'danger', text: refusalText(result) };
  // A name of 'Duka' with a VRN of '40' reads '✓ Duka · VRN 40'. With neither, the text is '✓
  // Taxpayer found'.
  const { name, vrn } = result.data;
  return {
    tone: 'success',
    text: `✓ ${name || lang('Taxpayer found', 'Mlipakodi amepatikana')}${vrn ? ` · VRN ${vrn}` : ''}`,
  };
}

export function CustomerFields({ fields }: { fields: Fields<ReceiptValues> }) {
  // Held in state so that typing and picking share one fill-in across renders.
  const [fillTin] = useState(() => createFillIn<string>({ overTyped: true }));
  // A verdict is shown only beside the number that it is about.
  const checked = useSignal<(Verdict & { tin: string }) | undefined>(undefined);
  // Trimmed once for the request and for the comparison, so a stray space neither reaches the
  // server nor hides a verdict.
  const tin = fields.customerTin.value.trim();
  const verdict = checked.value?.tin === tin ? checked.value : undefined;

  async function check() {
    // Both writes use the number from the render in which the button was pressed. If the box
    // changes from '123' to '124' while the call runs, the answer is stored under '123' and stays
    // hidden.
    checked.value = { tin, tone: 'neutral', text: lang('Checking...', 'Inakagua...') };
    checked.value = { tin, ...(await checkTin(fields.profileId.value, tin)) };
  }

  return (
    <>
      <SuggestField
        id="rf-customer"
        field={fields.customerName}
        label={WORDS.customer()}
        placeholder={lang('Name, phone or email', 'Jina, simu au barua pepe')}
        load={loadCustomers}
        ofPeople
        limit={10}
        // Another name must not be filed under the number of the customer that was picked before.
        onChange={() => fillTin(fields.customerTin, '')}
        onSelect={(customer) => {
          fields.customerName.value = customer.label;
          // A customer without a TIN passes an empty string, so the number of an earlier pick is
          // not offered as theirs.
          fillTin(fields.customerTin, customer.tin ?? '');
        }}
      />
      <TextField
        id="rf-tin"
        noteId="rf-tin-result"
        field={fields.customerTin}
        label={lang('Customer TIN', 'TIN ya mteja')}
        hint={verdict && <Text tone={verdict.tone}>{verdict.text}</Text>}
        labelAction={
          <Button id="rf-tin-check" variant="link" size="small" onClick={check}>
            {lang('Check TIN', 'Kagua TIN')}
          </Button>
        }
      />
    </>
  );
}
