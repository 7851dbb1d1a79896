import { MIN_PASSWORD_LENGTH } from '../frame/rules.ts';

export interface Handover {
  domain: string;
  panelUrl: string;
  panelUser: string;
  panelPassword: string;
  webmailUrl: string;
  sampleEmail: string;
  portalUrl: string;
  portalUser: string;
  portalPassword: string;
  mailLoginUrl: string;
  androidUrl: string;
  windowsUrl: string;
}

export const buildHandoverMessage = (facts: Handover) => `YOUR DOMAIN AND HOSTING DETAILS

${facts.domain && `DOMAIN: ${facts.domain}\n\n`}1. ADMIN/CPANEL (hapa unaweza badiri password au kuongeza email address kwa ajili ya mfanya kazi mwingine n.k)
Login link: ${facts.panelUrl}
username: ${facts.panelUser}
password: ${facts.panelPassword}

2. Kuaccess Email via web browser
Login link: ${facts.webmailUrl}
username: weka email husika
password: weka Password husika

Mfano;
username: ${facts.sampleEmail}
password: \n
3. Sehemu ya kurenew (hapa utatumia ku-renew domain na Hosting package kila mwaka. NB: ukitumiwa renewal email usidharau, ili usipoteze huduma yako)
Login link: ${facts.portalUrl}
username: ${facts.portalUser}
password: ${facts.portalPassword}`;

export const buildMailAppsMessage = (facts: Handover) => `Email and Admin details (Hosting)👇

username : ${facts.portalUser}

___
DOWNLOAD, INSTALL AND LOGIN ON THIS APPS

*Android App* :
${facts.androidUrl}

*Windows App* :
${facts.windowsUrl}
__
FOR BROWSER ACCESS,
login link : ${facts.mailLoginUrl}`;

export const buildMailMessage = (facts: Handover) =>
  `${buildMailAppsMessage(facts).replaceAll(/^\*(.+)\*/gm, '$1')}\n\nSign in with the one-time code that we send you.`;

export interface EditedMessage {
  text: string;
  /** What the fields held when it was edited. */
  facts: Handover;
}

/** An edited message follows the passwords: the one that it was written with may open nothing any more. */
export function withPasswords({ text, facts }: EditedMessage, now: Handover): string {
  let message = text;
  for (const key of ['panelPassword', 'portalPassword'] as const)
    if (facts[key].length >= MIN_PASSWORD_LENGTH) message = message.replaceAll(facts[key], () => now[key]);
  return message;
}

export const withoutPasswordLines = (text: string) => text.replaceAll(/^.*(?:password|nenosiri).*\n?/gim, '');
