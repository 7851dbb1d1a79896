/*
 * Works out mail server settings from an e-mail address: its domain gives a provider key, and the
 * key gives host, port and `secure`. A domain that matches no listed provider is taken as the
 * user's own, with `mail.` put in front as the host. The same keys pick the labels and the
 * password hint shown to the user.
 */
import { lang } from '#core/language.ts';

export type ProviderKey = 'gmail' | 'outlook' | 'zoho' | 'yahoo' | 'cpanel' | 'other';

const SERVERS = {
  gmail: { host: 'smtp.gmail.com', port: 465, secure: true },
  outlook: { host: 'smtp-mail.outlook.com', port: 587, secure: false },
  zoho: { host: 'smtp.zoho.com', port: 465, secure: true },
  yahoo: { host: 'smtp.mail.yahoo.com', port: 465, secure: true },
  other: { host: '', port: 465, secure: true },
};

/**
 * Lower-cased so that the patterns below match however the address was typed; without an `@` the
 * domain is empty.
 */
const domainOf = (email: string) => email.trim().toLowerCase().split('@')[1] ?? '';

export function guessPreset(email: string): ProviderKey {
  const domain = domainOf(email);
  if (/^(?:gmail|googlemail)\.com$/.test(domain)) return 'gmail';
  if (/^(?:outlook|hotmail|live|msn)\.com$/.test(domain)) return 'outlook';
  if (/^zoho(?:mail)?\.com$/.test(domain)) return 'zoho';
  // A prefix test, because country domains such as `yahoo.co.uk` use the same server entry.
  if (domain.startsWith('yahoo.')) return 'yahoo';
  return domain ? 'cpanel' : 'other';
}

export function presetServer(preset: ProviderKey, email: string) {
  const domain = domainOf(email);
  // An empty domain leaves the host empty too, where a bare `mail.` would look like a server name.
  return preset === 'cpanel' ? { ...SERVERS.other, host: domain && `mail.${domain}` } : SERVERS[preset];
}

export function providerOptions(): { value: ProviderKey; label: string }[] {
  return [
    { value: 'gmail', label: 'Gmail / Google Workspace' },
    { value: 'outlook', label: 'Outlook / Hotmail' },
    { value: 'zoho', label: 'Zoho Mail' },
    { value: 'yahoo', label: 'Yahoo Mail' },
    { value: 'cpanel', label: lang('My own domain (cPanel)', 'Kikoa changu (cPanel)') },
    { value: 'other', label: lang('Other', 'Nyingine') },
  ];
}

export function providerHint(preset: ProviderKey): string {
  if (preset === 'other') return '';
  if (preset === 'cpanel') return lang('Use the password of your webmail.', 'Tumia nenosiri la webmail yako.');
  return lang(
    "Use an app password from your account's security settings, not your usual password.",
    'Tumia nenosiri la programu kutoka mipangilio ya usalama ya akaunti yako, si nenosiri lako la kawaida.',
  );
}
