/*
 * Serves the signed-in person's mail account: who they are, which mailboxes they reach, their
 * preferences, and the sender name and picture of each mailbox. Preferences and profiles are
 * stored apart, and a profile is keyed by address, so people who share a mailbox share its
 * profile. The routes that write to a mailbox pass through ownMailbox first, and addresses in
 * request bodies are lowered before they are compared or stored.
 */
import * as v from 'valibot';
import { inBoth } from '#contract/both-languages.ts';
import { shortText, trimmedText, wholeNumber } from '#contract/field-shapes.ts';
import {
  LONGEST_AVATAR_URL,
  LONGEST_SENDER_NAME,
  type MailboxProfile,
  mailboxKey,
  type MailPrefs,
} from '#contract/mail/account.ts';
import type { TenantContext } from '#server/platform/context.ts';
import { defineCollection } from '#server/platform/store/collection.ts';
import { callersClient, type MailContext, mailRoute, savePrefs } from './mail-people.ts';
import { callersMailboxes, callersServices, externalLinks, grantedMailboxes, ownMailbox, seatOf } from './seats.ts';

interface Profile {
  emailAddress: string;
  senderName?: string;
  avatarUrl?: string;
}

const profiles = defineCollection<Profile, 'emailAddress'>({
  name: 'mail-profiles',
  module: 'mail',
  noun: 'profile',
  idField: 'emailAddress',
});

/**
 * A mailbox that has never been given a profile still yields one, with empty strings, so readers
 * need no separate case for it.
 */
function profileOf(context: TenantContext, emailAddress: string): MailboxProfile {
  const { senderName = '', avatarUrl = '' } = profiles.find(context, emailAddress) ?? {};
  return { emailAddress, senderName, avatarUrl };
}

/**
 * Inserts or updates by address, then reads the profile back so that the answer also holds the
 * fields the caller left out. The name route sends no picture and the picture route sends no name.
 */
export function saveProfile(context: TenantContext, profile: Profile): MailboxProfile {
  if (profiles.find(context, profile.emailAddress)) profiles.update(context, profile.emailAddress, profile);
  else profiles.insert(context, profile);
  return profileOf(context, profile.emailAddress);
}

const readAccount = mailRoute('GET /mail/me', (context) => {
  const { personId, email, prefs } = context.subject;
  const client = callersClient(context);
  const mailboxes = callersMailboxes(context);
  const seats = mailboxes.map((mailbox) => seatOf(context, mailbox));
  // A caller without a client record is not an administrator, and their name comes from the
  // profile of their own address. Seats that are not connected give an empty array, which flatMap
  // drops from connectedMailboxes.
  return {
    user: { email, name: client?.name ?? profileOf(context, email).senderName },
    isAdmin: client !== undefined,
    hasHosting: callersServices(context).length > 0,
    grants: grantedMailboxes(context).map(({ address, serviceId }) => ({
      emailAddress: address,
      whmcsServiceId: Number(serviceId),
    })),
    externalAccounts: externalLinks.list(context, { personId }).map(({ account }) => account),
    profiles: mailboxes.map(({ address }) => profileOf(context, address)),
    prefs,
    seats,
    connectedMailboxes: seats.flatMap((seat) => (seat.badge === 'connected' && seat.email) || []),
  };
});

const address = v.pipe(shortText, v.toLowerCase());

const prefsInput = v.partial(
  v.object({
    defaultMailbox: address,
    lastMailbox: address,
    lastServiceId: wholeNumber(1),
    disconnectedMailboxes: v.pipe(v.array(address), v.maxLength(1000)),
  }),
);

const changePrefs = mailRoute('POST /mail/prefs', { body: prefsInput }, (context) => ({
  prefs: savePrefs(context, context.body),
}));

const addressInput = v.object({ email: address });

/**
 * Taking the address out before adding it keeps the list free of duplicates: stowing a when the
 * list is a, b gives b, a. Resuming only takes it out.
 */
function setStowed(context: MailContext, email: string, isStowed: boolean) {
  const mailbox = ownMailbox(context, email);
  const { disconnectedMailboxes = [], defaultMailbox } = context.subject.prefs;
  const others = disconnectedMailboxes.filter((other) => other !== email);
  const changes: MailPrefs = { disconnectedMailboxes: isStowed ? [...others, email] : others };
  // A stowed mailbox cannot stay the default. Resuming it later does not make it the default
  // again.
  if (isStowed && defaultMailbox === email) changes.defaultMailbox = '';
  const prefs = savePrefs(context, changes);
  // The subject in the context still holds the old preferences, so the seat is worked out from a
  // copy that carries the saved ones. Otherwise the answer would show the state before the change.
  return { prefs, seat: seatOf({ ...context, subject: { ...context.subject, prefs } }, mailbox) };
}

const stow = mailRoute('POST /mail/mailboxes/stow', { body: addressInput }, (context) =>
  setStowed(context, context.body.email, true),
);

const resume = mailRoute('POST /mail/mailboxes/resume', { body: addressInput }, (context) =>
  setStowed(context, context.body.email, false),
);

const readProfiles = mailRoute('GET /mail/mailbox-profiles', (context) => {
  // A request without emails gives an empty set and so an empty list. Addresses that are not among
  // the caller's mailboxes are left out without an error.
  const asked = new Set(context.query.emails?.split(',').map(mailboxKey));
  const own = callersMailboxes(context).filter((mailbox) => asked.has(mailbox.address));
  return { profiles: own.map((mailbox) => profileOf(context, mailbox.address)) };
});

/**
 * The pattern has no multiline flag, so a line break anywhere in the name fails it. An empty name
 * passes. The form for external accounts uses the same rule.
 */
export const senderNameInput = v.pipe(
  trimmedText,
  v.maxLength(LONGEST_SENDER_NAME),
  v.regex(/^[^\r\n]*$/, inBoth(['A sender name is one line.', 'Jina la mtumaji ni mstari mmoja.'])),
);

const nameInput = v.object({ email: address, senderName: senderNameInput });

const saveSenderName = mailRoute('POST /mail/mailbox-profiles', { body: nameInput }, (context) => {
  const { email, senderName } = context.body;
  return { profile: saveProfile(context, { emailAddress: ownMailbox(context, email).address, senderName }) };
});

/**
 * The picture is stored as text inside the profile, so the length limit counts the whole data URL,
 * where base64 takes four characters for three bytes. An empty string does not match the pattern.
 */
const avatarInput = v.object({
  email: address,
  avatarUrl: v.pipe(
    v.string(),
    v.maxLength(LONGEST_AVATAR_URL),
    v.regex(
      /^data:image\/(png|jpeg);base64,[\w+/=]+$/,
      inBoth(['Use a PNG or JPEG picture.', 'Tumia picha ya PNG au JPEG.']),
    ),
  ),
});

const saveAvatar = mailRoute('POST /mail/mailbox-profiles/avatar', { body: avatarInput }, (context) => {
  const { email, avatarUrl } = context.body;
  return { profile: saveProfile(context, { emailAddress: ownMailbox(context, email).address, avatarUrl }) };
});

export const accountRoutes = [readAccount, changePrefs, stow, resume, readProfiles, saveSenderName, saveAvatar];
