/*
 * Lets the owner enter a custom domain, ask the server to check its DNS, and read which record to
 * create. The card and its instructions share the form field passed in by the caller: the card
 * normalises it, and the instructions follow it as it is typed. The result of a check is kept in a
 * local signal and shown as a notice; saving the domain is left to the surrounding form.
 */
import { useSignal } from '@preact/signals';
import { displayCustomDomain, normalizeCustomDomain, splitDomainForDns } from '#contract/ecommerce/store-address.ts';
import { deployment } from '#core/deployment.ts';
import { lang } from '#core/language.ts';
import { Button } from '#ui/actions/button.tsx';
import { Card } from '#ui/display/card.tsx';
import { Facts } from '#ui/display/facts.tsx';
import { Text } from '#ui/display/text.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import type { Field } from '#ui/form/field.ts';
import { TextField } from '#ui/form/text-field.tsx';
import { Stack } from '#ui/screen/layout.tsx';
import type { Tone } from '#ui/theme/tone.ts';
import { storeData } from '../store-data.ts';

const EXAMPLE_HOST = 'shop.example.com';

/**
 * Tones for the known statuses; `checkDomain` shows a status that is not listed here as `danger`.
 */
const TONES: Partial<Record<string, Tone>> = { ok: 'success', not_found: 'warning', misconfigured: 'warning' };

/** A refusal that carries a status and a message is shown like an answer. */
async function checkDomain(domain: string): Promise<{ tone: Tone; text: string }> {
  const { data } = await storeData.call('GET /ecommerce/stores/validate-domain', { query: { domain }, bare: true });
  // `String` makes a missing status the key `undefined`, which has no entry, so the lookup ends at
  // `danger` and the notice still gets a valid tone.
  return {
    tone: TONES[String(data.status)] ?? 'danger',
    text: data.message || lang('Could not validate DNS right now.', 'Imeshindwa kukagua DNS kwa sasa.'),
  };
}

function DnsInstructions({ typed }: { typed: string }) {
  // Normalises the raw text itself, because the field is tidied only on blur or on a check, while
  // these instructions are drawn on every change.
  const { hostLabel } = splitDomainForDns(normalizeCustomDomain(typed));
  // A label of `@` stands for the bare domain. DNS does not allow a CNAME beside the other records
  // a zone's root must have, so the root gets an A record pointing to an address, and a subdomain
  // gets a CNAME pointing to a host name.
  const isRoot = hostLabel === '@';
  // With no label to show, the example label `shop` is used, matching `EXAMPLE_HOST`. The hint
  // about the full host is left out for a root domain, where the label is just `@`.
  const host = (
    <>
      {hostLabel || 'shop'}{' '}
      {!isRoot && (
        <Text tone="neutral">
          {lang('(or the full host ', '(au jina kamili ')}
          <code>{displayCustomDomain(typed) || EXAMPLE_HOST}</code>)
        </Text>
      )}
    </>
  );
  return (
    <Stack id="storeCustomDomainDnsBox" gap="small">
      <Text strong>{lang('DNS Instructions:', 'Maelekezo ya DNS:')}</Text>
      <p>
        {lang('Save the custom domain above, then add ', 'Hifadhi custom domain hapo juu, kisha ongeza rekodi ')}
        <strong>{lang('one', 'moja')}</strong>
        {lang(' DNS record with your domain registrar:', ' ya DNS kwa msajili wa domain yako:')}
      </p>
      <Text strong>
        {isRoot
          ? `${lang('For a root/apex domain', 'Kwa domain kuu')} (example.co.tz)`
          : lang('For a subdomain (recommended):', 'Kwa subdomain (inapendekezwa):')}
      </Text>
      <Facts
        layout="rows"
        facts={[
          { label: 'Type', value: isRoot ? 'A' : 'CNAME' },
          { label: 'Host / Name', value: host },
          { label: 'Value / Target', value: isRoot ? deployment.storefrontAddress : deployment.storefrontHost },
          { label: 'TTL', value: 3600 },
        ]}
      />
      <Text tone="neutral" size="small">
        {lang(
          'The target is the same for every company. Your store is recognised by its domain.',
          'Anwani lengwa ni ileile kwa kila kampuni. Duka lako hutambuliwa kwa domain yake.',
        )}
      </Text>
    </Stack>
  );
}

export function CustomDomainCard({ field }: { field: Field<string> }) {
  const outcome = useSignal<{ tone: Tone; text: string } | undefined>(undefined);
  // The assignment is also the return value, so `check` gets exactly the text that is now in the
  // field.
  const tidy = () => (field.value = normalizeCustomDomain(field.value));

  async function check() {
    // Tidying first matters when the field has not been normalised yet: the domain checked, the
    // one named in the notice and the one in the field are then the same.
    const domain = tidy();
    if (!domain) {
      outcome.value = { tone: 'danger', text: lang('Enter a custom domain first.', 'Weka domain yako kwanza.') };
      return;
    }
    // Set before the request so that the wait is visible and an earlier result does not linger;
    // the answer then replaces it.
    outcome.value = {
      tone: 'neutral',
      text: lang(`Looking up DNS records for ${domain}…`, `Inatafuta rekodi za DNS za ${domain}…`),
    };
    outcome.value = await checkDomain(domain);
  }

  return (
    <Card
      title={lang('Your own domain', 'Domain yako')}
      actions={
        <Button id="validateCustomDomainBtn" size="small" onClick={check}>
          {lang('Check DNS', 'Kagua DNS')}
        </Button>
      }
    >
      <TextField
        id="storeCustomDomain"
        field={field}
        label={lang('Custom domain', 'Custom domain')}
        placeholder={EXAMPLE_HOST}
        onBlur={tidy}
      />
      {outcome.value && (
        <Notice id="storeCustomDomainValidation" tone={outcome.value.tone}>
          {outcome.value.text}
        </Notice>
      )}
      <DnsInstructions typed={field.value} />
    </Card>
  );
}
