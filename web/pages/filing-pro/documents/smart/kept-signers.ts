/*
 * Lets a draft be kept without signature images and restores them afterwards. The two adapters
 * read as the picked people without their images, marked as unsigned where needed, and write
 * straight back into the live draft. fetchSignatures then looks up the marked people, first the
 * witness, then signatories and attendees, and stops at the first failed request. The team is
 * loaded before that, because members are looked up there before the directory is asked.
 */
import type { Signal } from '@preact/signals';
import type { SignatureEntry, Signer } from '#contract/filing-pro/business-document.ts';
import { mapResult, type Result, succeed } from '#core/requests/request.ts';
import { teamMembers } from '#features/team/team-members.ts';
import { filingData } from '../../filings/filing-data.ts';
import { teamPeople, withSignature } from '../signatures.ts';
import type { SmartDraft } from './smart-state.ts';

export interface PickedSigner extends Signer {
  /** Of the member or the directory's entry. */
  pickedId?: string | undefined;
  /** Comes from a draft, and is still without the signature that was on file. */
  isUnsigned?: boolean;
}

/** A draft holds who was picked. No signature lies on the device: each is read again. */
export function keptSigners(people: Signal<PickedSigner[]>) {
  return {
    get value() {
      // An existing mark is carried over, so saving before the signatures have arrived does not
      // lose the need to fetch them.
      return people.value.map(({ name, title, pickedId, signatureImage, isUnsigned }) => ({
        name,
        title,
        pickedId,
        isUnsigned: isUnsigned || Boolean(signatureImage),
      }));
    },
    set value(kept) {
      people.value = kept;
    },
  };
}

export function keptWitness({ witness }: SmartDraft) {
  return {
    get value() {
      return witness.value && { ...witness.value, signatureImage: '', sealImage: '', isUnsigned: true };
    },
    set value(kept) {
      witness.value = kept;
    },
  };
}

async function readEntry(kind: SignatureEntry['kind'], name: string, id: string | undefined) {
  const entries = await filingData.rows('GET /filing-pro/signatures', 'signatures?', { query: { q: name, kind } });
  // The search goes by name and may return several people; only the id decides. No match is still
  // a success, with undefined as data.
  return mapResult(entries, (rows) => rows.find(({ signatureId }) => signatureId === id));
}

async function signAgain(people: Signal<PickedSigner[]>): Promise<Result> {
  for (const person of people.value.filter(({ isUnsigned }) => isUnsigned)) {
    const { name, title, pickedId } = person;
    const member = teamPeople().find(({ userId }) => userId === pickedId);
    const found = member ? succeed(member) : await readEntry('signatory', name, pickedId);
    if (!found.ok) return found;
    const signed = { ...withSignature({ name, title, signatureImage: found.data?.signatureImage }), pickedId };
    // Compares by identity, so a person removed or replaced during the wait is not brought back.
    // The mark is not passed on, which ends the need to fetch.
    people.value = people.value.map((other) => (other === person ? signed : other));
  }
  return succeed({});
}

/** Gives those whom a draft brought back their signatures. */
export async function fetchSignatures({ signatories, attendees, witness }: SmartDraft): Promise<Result> {
  const kept = witness.value;
  // Without a marked person, no request is made.
  if (![kept, ...signatories.value, ...attendees.value].some((person) => person?.isUnsigned)) return succeed({});
  const team = await teamMembers.load();
  if (!team.ok) return team;
  if (kept?.isUnsigned) {
    const entry = await readEntry('witness', kept.personName, kept.signatureId);
    if (!entry.ok) return entry;
    // A witness who is no longer found stays without images but loses the mark, so the search is
    // not repeated.
    if (witness.value === kept) witness.value = entry.data ?? { ...kept, isUnsigned: false };
  }
  const signed = await signAgain(signatories);
  return signed.ok ? signAgain(attendees) : signed;
}
