/*
 * Checks whether a domain can be registered and lists the domains the account already has. What is
 * typed stays apart from what is asked: pressing the button copies a cleaned form of the text into
 * a second signal, and that one drives the request, so typing alone sends nothing. A domain found
 * available leads to the buy section with its name in the query, where the order form picks it up.
 */
import { useSignal } from '@preact/signals';
import { hasStatus } from '#contract/hosting/billing.ts';
import type { HostingDomain } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { showSection } from '#core/page-navigation.ts';
import { statusLook } from '#features/hosting-billing/terms.ts';
import { Button } from '#ui/actions/button.tsx';
import { WORDS } from '#ui/common-words.ts';
import { Loaded } from '#ui/feedback/loaded.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { toast } from '#ui/feedback/toast.tsx';
import { TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { Screen } from '#ui/screen/screen.tsx';
import { badgeColumn, dateColumn, textColumn } from '#ui/table/columns.tsx';
import { RecordList } from '#ui/table/record-list.tsx';
import { buyAction, dayOf, domains, emptyText, hosting, isAccountMissing } from './account.ts';

/**
 * The status in the reply picks the outcome: one that hasStatus accepts as available brings the
 * order button, and whatever else comes back is printed in the warning, so the member sees the
 * server's own word for it.
 */
function Availability({ domain }: { domain: string }) {
  const check = hosting.useResource('GET /web-hosting/domains/availability', { query: { domain } });
  return (
    <Loaded resource={check} failed={lang('Could not check', 'Imeshindwa kukagua')}>
      {({ status }) =>
        hasStatus({ status }, 'available') ? (
          <Notice
            tone="success"
            actions={
              <Button size="small" onClick={() => showSection('buy', { domain })}>
                {lang('Add to order', 'Ongeza kwenye oda')}
              </Button>
            }
          >
            {lang(`${domain} is available.`, `${domain} kinapatikana.`)}
          </Notice>
        ) : (
          <Notice tone="warning">
            {lang(`${domain} is not available (${status}).`, `${domain} hakipatikani (${status}).`)}
          </Notice>
        )
      }
    </Loaded>
  );
}

export function View() {
  const typed = useSignal('');
  const asked = useSignal('');
  // Counts the presses and serves as the key of Availability. Asking for the same name twice
  // leaves `asked` unchanged, but the key goes from 1 to 2, so a new component is mounted for the
  // second check.
  const asks = useSignal(0);

  function check() {
    // Typing " Example.CO.TZ " asks for "example.co.tz". Blank input gives an empty string, which
    // removes the previous result from the screen, since Availability is rendered just for a
    // non-empty name; the toast then says what is needed.
    asked.value = typed.value.trim().toLowerCase();
    asks.value += 1;
    if (!asked.value) toast(lang('Enter a domain', 'Andika kikoa'), 'warning');
  }

  return (
    <Screen title={lang('Domains', 'Vikoa')}>
      <Row align="end">
        <TextField field={typed} label={lang('Find a domain', 'Tafuta kikoa')} />
        <Button onClick={check}>{lang('Check', 'Kagua')}</Button>
      </Row>
      {asked.value && <Availability key={asks.value} domain={asked.value} />}
      <RecordList<HostingDomain>
        source={domains}
        rowKey={({ id }) => String(id)}
        search={false}
        failed={lang('Could not load domains', 'Imeshindwa kupakia vikoa')}
        empty={emptyText(lang('No domains yet. Register one above.', 'Bado hakuna vikoa. Sajili kimoja hapo juu.'))}
        emptyAction={isAccountMissing.value && buyAction()}
        columns={[
          textColumn(lang('Domain', 'Kikoa'), (held) => held.domainname ?? held.domain, { strong: true }),
          dateColumn(lang('Registered', 'Kimesajiliwa'), (held) => dayOf(held.regdate)),
          dateColumn(lang('Expires', 'Kinaisha'), (held) => dayOf(held.expirydate)),
          badgeColumn(WORDS.status(), (held) => statusLook(held.status)),
        ]}
      />
    </Screen>
  );
}
