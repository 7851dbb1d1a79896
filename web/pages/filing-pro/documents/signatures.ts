/*
 * Finds the people who can sign and the signature image that belongs to each name. Team members
 * come from the loaded team and settings, while further names and images come from the settings,
 * their document templates and the templates stored locally. Everything is read at the time of the
 * call, so refreshLetterhead should finish before a new document asks for a person or a signature.
 */
import type { Signer } from '#contract/filing-pro/business-document.ts';
import { memberDisplayName } from '#contract/team/team-member.ts';
import { actingUserId } from '#core/session/session-store.ts';
import { companyCopy } from '#core/storage/tenant-storage.ts';
import { tenantSettings } from '#core/tenant-settings.ts';
import { signatureOf } from '#features/team/staff-profiles.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { textIn } from './ai-replies.ts';
import { recordIn } from './letterhead-settings.ts';
import { signatoryIn, signatureForName, signersIn } from './signature-match.ts';

const localTemplates = companyCopy('vexla-setting-templateSettings:');

/**
 * Gives an empty object until settings are loaded, so readers need no check of their own.
 */
export const currentSettings = () => tenantSettings.data ?? {};

/** Reads afresh what a new document starts from. A failure leaves the document to start without it. */
export async function refreshLetterhead(): Promise<void> {
  await Promise.all([tenantSettings.reload({ quietly: true }), teamMembers.load()]);
}

export function teamPeople(): (Signer & { userId: string })[] {
  return (teamMembers.data ?? [])
    .map((member) => {
      // The first filled one of these three is the title, in this order.
      const { jobTitle, title, position } = recordIn(member);
      // The email is blanked before the name is worked out, so an address cannot end up printed as
      // a name. Members left without a name are filtered out below.
      return {
        userId: member.userId,
        name: memberDisplayName({ ...member, email: '' }),
        title: textIn(jobTitle || title || position),
        signatureImage: signatureOf(currentSettings(), member.userId),
      };
    })
    .filter(({ name }) => name);
}

export const currentPerson = () => teamPeople().find(({ userId }) => userId === actingUserId());

/** For the AI alone: a document prints a job title, never a role. */
export function currentPosition(): string {
  const member = teamMembers.data?.find(({ userId }) => userId === actingUserId());
  return currentPerson()?.title || textIn(recordIn(member).roleName);
}

function templateSources() {
  const settings = currentSettings();
  const entriesOf = (templates: unknown) => Object.values(recordIn(recordIn(templates).perDoc)).map(recordIn);
  // The order matters: signatoryIn takes the first name and signersIn keeps the first image for a
  // name, so the settings go before their templates and the local copy comes last.
  return [settings, ...entriesOf(settings.templateSettings), ...entriesOf(localTemplates.read())];
}

export const defaultSignatoryName = () => currentPerson()?.name || signatoryIn(templateSources());

/**
 * An image the signer already has is kept. Otherwise a match in the team comes before one in the
 * templates, and if both fail the image is an empty string.
 */
export function withSignature({ name, title, signatureImage }: Signer): Signer {
  return {
    name,
    title,
    signatureImage:
      signatureImage || signatureForName(name, teamPeople()) || signatureForName(name, signersIn(templateSources())),
  };
}
