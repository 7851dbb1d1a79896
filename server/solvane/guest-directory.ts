import type { Guest } from '#contract/solvane/guest.ts';

const nameKey = (name: string) => name.trim().toLowerCase().replaceAll(/\s+/g, ' ');

/** Finds a person among the guests: by phone, then by name. A namesake with another number is someone else. */
export function guestDirectory(known: readonly Guest[]) {
  const byPhone = new Map<string | undefined, Guest>();
  const byName = new Map<string, Map<string, Guest>>();

  function add(guest: Guest): void {
    if (guest.phone) byPhone.set(guest.phone, guest);
    const key = nameKey(guest.fullName);
    byName.set(key, (byName.get(key) ?? new Map<string, Guest>()).set(guest.id, guest));
  }

  function find(fullName: string, phone: string | undefined): Guest | undefined {
    const namesakes = [...(byName.get(nameKey(fullName))?.values() ?? [])];
    return byPhone.get(phone) ?? namesakes.find((guest) => !phone || !guest.phone);
  }

  known.forEach(add);
  return { add, find };
}
