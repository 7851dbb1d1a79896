import { signal } from '@preact/signals';
import { lang } from '#core/language.ts';
import { crmData, withPresentNames } from '#features/crm-data.ts';
import { toast } from '#ui/feedback/toast.tsx';
import { addressesIn, addressKey, distinctRecipients, type Recipient } from './mail-rules.ts';

export interface PickedGroup {
  groupId: string;
  name: string;
  /** Absent while the members are being read. */
  people?: Recipient[];
  /** Members without an address. */
  skipped: number;
}

export interface AudienceChoice {
  groups: Pick<PickedGroup, 'groupId' | 'name'>[];
  people: Recipient[];
}

/** The groups and the known people of one opening of the composer. */
export function createAudience() {
  const picked = signal<PickedGroup[]>([]);
  const known = signal<Recipient[]>([]);
  const readings: Promise<boolean>[] = [];

  function drop(groupId: string): void {
    picked.value = picked.value.filter((group) => group.groupId !== groupId);
  }

  function giveUp(groupId: string, reason: string): false {
    drop(groupId);
    toast(reason, 'error');
    return false;
  }

  async function readMembers(groupId: string, name: string): Promise<boolean> {
    const reply = await crmData.rows('GET /crm/contact-groups/:groupId/members', 'contacts?', { params: { groupId } });
    if (!reply.ok) return giveUp(groupId, lang('Could not load that group', 'Imeshindwa kupakia kundi hilo'));
    const members = reply.data.filter(({ status }) => status !== 'inactive').map(withPresentNames);
    const people = members.flatMap(({ emailAddress, fullName, phoneNumber }) =>
      emailAddress?.trim() ? { email: emailAddress.trim(), name: fullName, phone: phoneNumber } : [],
    );
    if (people.length === 0)
      return giveUp(groupId, lang(`Nobody in ${name} has an email address`, `Hakuna mwenye barua pepe kwenye ${name}`));
    picked.value = picked.value.map((group) =>
      group.groupId === groupId ? { ...group, people, skipped: members.length - people.length } : group,
    );
    return true;
  }

  function pick(groupId: string, groupName?: string): void {
    if (picked.value.some((group) => group.groupId === groupId)) return;
    const name = groupName || lang('Group', 'Kundi');
    picked.value = [...picked.value, { groupId, name, skipped: 0 }];
    readings.push(readMembers(groupId, name));
  }

  const members = () => distinctRecipients(picked.value.flatMap(({ people = [] }) => people));

  return {
    picked,
    pick,
    drop,
    members,

    remember(person: Recipient): void {
      known.value = [...known.value.filter((other) => addressKey(other) !== addressKey(person)), person];
    },

    /** Who was chosen, as the draft of a letter holds it. */
    get choice(): AudienceChoice {
      return { groups: picked.value.map(({ groupId, name }) => ({ groupId, name })), people: known.value };
    },

    choose({ groups, people }: AudienceChoice): void {
      known.value = people;
      picked.value = picked.value.filter(({ groupId }) => groups.some((group) => group.groupId === groupId));
      for (const { groupId, name } of groups) pick(groupId, name);
    },

    /** Waits for the groups that are still loading, and answers whether all of them stayed. */
    async settle(): Promise<boolean> {
      const { length } = picked.value;
      await Promise.all(readings);
      return picked.value.length >= length;
    },

    /**
     * A group's member goes before the same address in the To field. Someone who has no address on file is known under
     * an empty one, and is who a single typed address belongs to.
     */
    recipients(to: string): Recipient[] {
      const typed = addressesIn(to);
      const knownAt = (address: string) => known.value.find((person) => addressKey(person) === address.toLowerCase());
      const addressee = typed.length === 1 && picked.value.length === 0 ? knownAt('') : undefined;
      return distinctRecipients([...members(), ...typed.map((email) => ({ ...(knownAt(email) ?? addressee), email }))]);
    },
  };
}

export type Audience = ReturnType<typeof createAudience>;
