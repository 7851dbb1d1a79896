import { signal } from '@preact/signals';
import { domainOf } from '#contract/mail/account.ts';
import { lang } from '#core/language.ts';
import { keptOnPage } from '#core/unsaved-work.ts';
import { LinkButton } from '#ui/actions/button.tsx';
import { type Fields, fieldsOf } from '#ui/form/field.ts';
import { PasswordField, TextField } from '#ui/form/text-field.tsx';
import { Row } from '#ui/screen/layout.tsx';
import { bareDomain, jobSource, type Source } from './rules.ts';

const BLANK = { username: '', password: '', apiToken: '' };

export const transferAccount = signal<Source>({ ...BLANK, domain: '', host: '' });
const BLANK_EMAIL = { ...BLANK, address: '', mailboxPassword: '', ourUser: '', ourToken: '' };
export const emailAccount = signal(BLANK_EMAIL);

const typed = () => JSON.stringify([transferAccount.peek(), emailAccount.peek()]);
let lastUsed = typed();
// They hold passwords, which must not be kept on the device.
keptOnPage.add(() => typed() !== lastUsed);

type Section = 'transfer' | 'email';

const loginOf = ({ username, password, apiToken }: typeof BLANK) => ({ username, password, apiToken });
const loginIn = (section: Section) =>
  JSON.stringify(loginOf(section === 'transfer' ? transferAccount.peek() : emailAccount.peek()));

/** The logins as they last opened an account or went into a job. */
const served = { transfer: '', email: '' };

export function noteServed(section: Section): void {
  served[section] = loginIn(section);
}

/** A job has taken over what was typed, so it may go with the page. */
export function noteAccountsUsed(): void {
  lastUsed = typed();
  noteServed('transfer');
  noteServed('email');
}

export const transferFields = fieldsOf(transferAccount);
export const emailFields = fieldsOf(emailAccount);

/** The domains that the logins on screen were typed for. */
const loginDomains = { transfer: '', email: '' };

function isOtherDomain(section: Section, domain: string): boolean {
  const before = loginDomains[section];
  loginDomains[section] = domain || before;
  return Boolean(domain && before) && domain !== before;
}

/** A login that has not served yet may have been typed for this domain, and the one before was a slip. */
function isNextClients(section: Section, domain: string): boolean {
  const isNext = isOtherDomain(section, domain) && served[section] === loginIn(section);
  if (isNext) served[section] = '';
  return isNext;
}

/** Another client's domain lets go of the last one's login and server. Answers whether it is another client's. */
export function leaveTransferDomain(): boolean {
  const { domain } = transferAccount.value;
  const isNext = isNextClients('transfer', bareDomain(domain));
  if (isNext) transferAccount.value = { ...BLANK, domain, host: '' };
  return isNext;
}

/** The same for mailboxes. */
export function leaveMailAddress(): void {
  const { address } = emailAccount.value;
  if (isNextClients('email', domainOf(address))) emailAccount.value = { ...BLANK_EMAIL, address };
}

/** The same for a pasted list, whose own addresses tell the domain. */
export function leaveForPasted(address = ''): void {
  if (isOtherDomain('email', domainOf(address)))
    emailAccount.value = { ...BLANK_EMAIL, ...(served.email !== loginIn('email') && loginOf(emailAccount.value)) };
}

/** Without an address, `domain` says whose mailboxes are meant. */
export function emailSource(domain = '') {
  const { address, username, password, apiToken } = emailAccount.value;
  return { domain: domainOf(address) || domain, username: username.trim(), password, apiToken };
}

export const migSourcePayload = (own: 'transfer' | 'email', domain?: string) =>
  jobSource(own, { transfer: transferAccount.value, email: { ...emailSource(domain), host: '' } });

export const findFirst = () => lang('Find the account first.', 'Tafuta akaunti kwanza.');

export function OldLoginFields({ fields }: { fields: Fields<typeof BLANK> }) {
  return (
    <>
      <TextField field={fields.username} label={lang('Old cPanel username', 'Mtumiaji wa cPanel ya zamani')} />
      <PasswordField
        field={fields.password}
        label={lang('Old cPanel password', 'Nenosiri la cPanel ya zamani')}
        autoComplete="off"
      />
      <PasswordField
        field={fields.apiToken}
        label={lang('Old cPanel API token', 'Tokeni ya API ya cPanel ya zamani')}
        autoComplete="off"
      />
    </>
  );
}

export function OldHostLinks({ section }: { section: 'transfer' | 'email' }) {
  const { domain, host } = migSourcePayload(section);
  const base = bareDomain(domain || host);
  if (!base) return null;
  const links = [
    ['cPanel', '/cpanel'],
    ['Webmail', '/webmail'],
    [lang('Backup page', 'Ukurasa wa nakala'), ':2083/frontend/jupiter/backup/index.html'],
    [lang('API token page', 'Ukurasa wa tokeni'), ':2083/frontend/jupiter/security/tokens/index.html'],
  ];
  return (
    <Row>
      {links.slice(0, section === 'email' ? 2 : undefined).map(([label, path]) => (
        <LinkButton key={path} size="small" variant="link" newTab href={`https://${base}${path}`}>
          {label} ↗
        </LinkButton>
      ))}
    </Row>
  );
}
