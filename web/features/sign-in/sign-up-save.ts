import type { Result } from '#core/requests/request.ts';
import { createTypedSave } from '#ui/form/form-save.ts';

/**
 * Opens an account for the addresses that were typed (or numbers): a code that goes to a mistyped one reaches nobody.
 * Under the same ones an earlier sign-up counts, since a second would be refused as taken. So it does where only one of
 * them was corrected, and the server refuses the other.
 */
export function createSignUpSave<Body, Session>(
  register: (body: Body) => Promise<Result<Session>>,
  addressesOf: (body: Body) => string[],
) {
  const tries: { addresses: string[]; save: ReturnType<typeof createTypedSave<Body, Session>> }[] = [];
  return async (body: Body) => {
    const addresses = addressesOf(body);
    const isKnown = (one: { addresses: string[] }) => one.addresses.join() === addresses.join();
    const earlier = tries.find((one) => !isKnown(one) && one.addresses.some((address) => addresses.includes(address)));
    const { save } = tries.find(isKnown) ?? { save: createTypedSave(register) };
    tries.push({ addresses, save });
    const outcome = await save(body);
    return outcome.result.status === 409 && earlier ? earlier.save(body) : outcome;
  };
}
