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

const loginLines = (link: string, user: string, password: string) =>
  `Login link: ${link}\nusername: ${user}\npassword: ${password}`;
const panelLogin = (facts: Handover) => loginLines(facts.panelUrl, facts.panelUser, facts.panelPassword);
const portalLogin = (facts: Handover) => loginLines(facts.portalUrl, facts.portalUser, facts.portalPassword);

export const buildHandoverMessage = (facts: Handover) => `YOUR DOMAIN AND HOSTING DETAILS

${facts.domain && `DOMAIN: ${facts.domain}\n\n`}1. ADMIN/CPANEL (hapa unaweza badiri password au kuongeza email address kwa ajili ya mfanya kazi mwingine n.k)
${panelLogin(facts)}

2. Kuaccess Email via web browser
Login link: ${facts.webmailUrl}
username: weka email husika
password: weka Password husika

Mfano;
username: ${facts.sampleEmail}
password: \n
3. Sehemu ya kurenew (hapa utatumia ku-renew domain na Hosting package kila mwaka. NB: ukitumiwa renewal email usidharau, ili usipoteze huduma yako)
${portalLogin(facts)}`;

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

/** An edited message follows the logins: the password that it was written with may be missing, or open nothing any more. */
export function withLogins({ text, facts }: EditedMessage, now: Handover): string {
  let message = `${text}\n`;
  for (const [login, password] of [
    [panelLogin, 'panelPassword'],
    [portalLogin, 'portalPassword'],
  ] as const) {
    const lines = `${login(facts)}\n`;
    if (message.includes(lines)) message = message.replace(lines, () => `${login(now)}\n`);
    else if (facts[password].length >= MIN_PASSWORD_LENGTH)
      message = message.replaceAll(facts[password], () => now[password]);
  }
  return message.slice(0, -1);
}

export const withoutPasswordLines = (text: string) => text.replaceAll(/^.*(?:password|nenosiri).*\n?/gim, '');
