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

const emailLogin = () => {
  const { username, password, apiToken } = emailAccount.peek();
  return { username, password, apiToken };
};
let lastLogin = JSON.stringify(emailLogin());

/** A job has taken over what was typed, so it may go with the page. */
export function noteAccountsUsed(): void {
  lastUsed = typed();
  lastLogin = JSON.stringify(emailLogin());
}

export const transferFields = fieldsOf(transferAccount);
export const emailFields = fieldsOf(emailAccount);

/** The domains that the logins on screen were typed for. */
const loginDomains = { transfer: '', email: '' };

function isOtherDomain(section: 'transfer' | 'email', domain: string): boolean {
  const before = loginDomains[section];
  loginDomains[section] = domain || before;
  return Boolean(domain && before) && domain !== before;
}

/** Another client's domain lets go of the last one's login. Answers whether it is another. */
export function leaveTransferDomain(): boolean {
  const isOther = isOtherDomain('transfer', bareDomain(transferAccount.value.domain));
  if (isOther) transferAccount.value = { ...transferAccount.value, ...BLANK };
  return isOther;
}

/** The same for mailboxes. */
export function leaveMailAddress(): void {
  const { address } = emailAccount.value;
  if (isOtherDomain('email', domainOf(address))) emailAccount.value = { ...BLANK_EMAIL, address };
}

/** The same for a pasted list. A login that no job has had yet was typed for it. */
export function leaveForPasted(address = ''): void {
  const login = emailLogin();
  if (isOtherDomain('email', domainOf(address)))
    emailAccount.value = { ...BLANK_EMAIL, ...(JSON.stringify(login) !== lastLogin && login) };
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
