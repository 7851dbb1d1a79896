import type { Result } from '#core/requests/request.ts';
import { createTypedSave } from '#ui/form/form-save.ts';

/**
 * Opens one account for each address that was typed, however often it is asked for: a code that goes to a mistyped one
 * reaches nobody. Under the same address an earlier sign-up counts, since a second one would be refused as taken.
 */
export function createSignUpSave<Body, Session>(
  register: (body: Body) => Promise<Result<Session>>,
  addressOf: (body: Body) => string,
) {
  const saves = new Map<string, ReturnType<typeof createTypedSave<Body, Session>>>();
  return (body: Body) => {
    const address = addressOf(body);
    const save = saves.get(address) ?? createTypedSave(register);
    saves.set(address, save);
    return save(body);
  };
}
