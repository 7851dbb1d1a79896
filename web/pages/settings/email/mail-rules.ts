import type { EmailSender, MailDiscovery } from '#contract/notifications/senders.ts';
import { lang } from '#core/language.ts';

const UNREACHABLE = /could not reach|timeout|ECONNREFUSED|ENOTFOUND|EAI_AGAIN|greeting never received|certificate/i;
const REFUSED = /refused the username|535|534|auth/i;

/** Turns what a mail server said into something that its user can act on. */
export function explainEmailFailure(error: string): string {
  const text = error || lang('unknown error', 'hitilafu isiyojulikana');
  if (UNREACHABLE.test(text)) {
    if (text.startsWith('Could not reach')) return text;
    return lang(
      `Could not reach the mail server (${text}). Check the outgoing server, port, and SSL setting.`,
      `Imeshindwa kufikia seva ya barua pepe (${text}). Angalia seva ya kutuma, mlango na mpangilio wa SSL.`,
    );
  }
  if (!REFUSED.test(text) || text.startsWith('The mail server refused')) return text;
  return lang(
    'The mail server refused the username or password. For Gmail or Outlook, use an app password.',
    'Seva ya barua pepe imekataa jina au nenosiri. Kwa Gmail au Outlook, tumia nenosiri la programu.',
  );
}

export const SSL_PORT = 465;
export const IMAP_PORT = 993;

/** Which of the two servers were typed in by hand since the address last changed. */
export interface HandEdits {
  outgoing?: boolean;
  incoming?: boolean;
}

/** The fields that a lookup fills: never a server that was typed by hand. */
export function discoveredServers(found: MailDiscovery, typed: HandEdits): Partial<EmailSender> {
  const secure = found.secure === true || found.smtpPort === SSL_PORT;
  return {
    ...(!typed.outgoing && { host: found.smtpHost ?? '', port: found.smtpPort ?? SSL_PORT, secure }),
    ...(!typed.incoming && { imapHost: found.imapHost ?? '', imapPort: found.imapPort ?? IMAP_PORT }),
  };
}
