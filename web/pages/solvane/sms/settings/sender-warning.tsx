/*
 * Warns when SMS will probably not arrive. `SenderWarning` reads the shared `smsLink`: with no
 * provider it links to the page for connecting one, and with a sender name it renders
 * `NameWarning`. That component asks the server about the name and hands the answer to
 * `senderWarning`, which picks the text or stays silent.
 */
import type { SenderRecord } from '#contract/solvane/bulk.ts';
import { lang } from '#core/language.ts';
import { smsLink } from '#features/events-sms.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import { Notice } from '#ui/feedback/notice.tsx';
import { bulkData } from '../bulk-data.ts';

export const LINK_SETTINGS = '/solvane/?tab=settings&section=sms';

/** A gateway accepts any sender name, but only a registered one arrives. */
function senderWarning(name: string, { senderNames = [], check }: SenderRecord): string | undefined {
  // The single `check` record joins the list, and names match whatever their case or outer spaces:
  // "Duka " finds "DUKA".
  const records = [...senderNames, ...(check ? [check] : [])].filter(
    ({ senderId }) => senderId.trim().toUpperCase() === name.trim().toUpperCase(),
  );
  // One delivery silences the warning, even beside a refusal. A name without records is not
  // judged.
  if (records.length === 0 || records.some(({ delivered }) => delivered)) return undefined;
  return records.some(({ refused }) => refused)
    ? lang(
        `The network refused "${name}". It must be registered with TCRA through the provider before use.`,
        `Mtandao ulikataa jina "${name}". Lazima lisajiliwe TCRA kupitia mtoa huduma kabla ya kutumika.`,
      )
    : lang(
        `"${name}" has never delivered on this account. If it is not registered with TCRA, messages will not arrive — send a test first.`,
        `Jina "${name}" halijawahi kufikisha SMS kwenye akaunti hii. Kama halijasajiliwa TCRA, ujumbe hautafika — tuma jaribio kwanza.`,
      );
}

/**
 * Being its own component, it sends the request only when there is a name to check. Without data,
 * `{}` yields no records and so no warning.
 */
function NameWarning({ name }: { name: string }) {
  const warning = senderWarning(
    name,
    bulkData.useResource('GET /solvane/bulk/sender-names', { query: { check: name.trim() } }).data ?? {},
  );
  return warning ? <Notice tone="warning">{warning}</Notice> : null;
}

export function SenderWarning() {
  if (!smsLink.data) return null;
  const { sms } = smsLink.data;
  if (sms) return sms.senderName ? <NameWarning name={sms.senderName} /> : null;
  return (
    <Notice
      tone="warning"
      actions={
        <LinkButton href={LINK_SETTINGS} size="small">
          {lang('Connect', 'Unganisha')}
        </LinkButton>
      }
    >
      {lang(
        'No SMS provider is connected, so nothing is really sent.',
        'Mtoa huduma wa SMS hajaunganishwa, hivyo hakuna kinachotumwa.',
      )}
    </Notice>
  );
}
