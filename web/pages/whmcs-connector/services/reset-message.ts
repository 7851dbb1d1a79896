/*
 * Words a mailbox's new password and connection settings as plain text, in a long and a compact
 * form. Both take the domain from the email address: webmail is on the domain itself, IMAP and
 * SMTP on its mail subdomain.
 */
import { domainOf } from '#contract/mail/account.ts';

export interface MailboxReset {
  email: string;
  newPassword: string;
}

export function buildMailboxResetMessage({ email, newPassword }: MailboxReset): string {
  const domain = domainOf(email);
  // Lines sit at the left margin because indentation inside the template would become part of the
  // message.
  return `Email password reset👇

email : ${email}
password : ${newPassword}

___
FOR BROWSER ACCESS (webmail),
login link : https://${domain}/webmail

___
PHONE / OUTLOOK SETTINGS
Incoming (IMAP) : mail.${domain} port 993 SSL
Outgoing (SMTP) : mail.${domain} port 465 SSL`;
}

export function loginDetails({ email, newPassword }: MailboxReset): string {
  const domain = domainOf(email);
  return `Email: ${email}
Password: ${newPassword}
Webmail: https://${domain}/webmail
Incoming (IMAP): mail.${domain} port 993 SSL
Outgoing (SMTP): mail.${domain} port 465 SSL`;
}
