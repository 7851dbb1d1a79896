import type { Details, ManufacturingAction } from '#contract/manufacturing/action.ts';
import type { QueryOf } from '#contract/requests.ts';
import { lang } from '#core/language.ts';
import { follow } from '#core/requests/changes.ts';
import { type Joined, joined } from '#core/requests/joined.ts';
import { type Failure, failureText, isNetworkFailure, mapResult } from '#core/requests/request.ts';
import { createResource, type Resource } from '#core/requests/resource.ts';
import { companyData } from '#core/session/company-data.ts';
import { actingUserId } from '#core/session/session-store.ts';

/** An old record may have no details. It must not take the others away. */
export function actionList(
  query: Omit<QueryOf<'GET /manufacturing/actions'>, 'tenantId'>,
): Resource<ManufacturingAction[]> {
  const read = () => companyData.rows('GET /manufacturing/actions', 'actions?', { query });
  const withDetails = (action: ManufacturingAction) => ({ ...action, details: action.details ?? {} });
  const list = createResource(async () => mapResult(await read(), (actions) => actions.map(withDetails)));
  return follow(list, '/manufacturing/actions');
}

const lists = new Map<string, Resource<ManufacturingAction[]>>();

/** The records of one type, oldest first: one resource for the whole page, read again after each write. */
export function actionsOf(type: string): Resource<ManufacturingAction[]> {
  const list = lists.get(type) ?? actionList({ type });
  lists.set(type, list);
  return list;
}

/** What is read from the records of some types, which come in the order of those types. Call it once, not while drawing. */
export function readFrom<Data>(types: readonly string[], read: (actions: ManufacturingAction[]) => Data): Joined<Data> {
  const sources = types.map(actionsOf);
  return joined(sources, () => read(sources.flatMap((source) => source.data ?? [])));
}

export function postAction(actionType: string, details: Details, headers: Record<string, string> = {}) {
  return companyData.call('POST /manufacturing/actions', {
    headers,
    body: { actionType, actorUserId: actingUserId(), details },
  });
}

const refusals = (): Record<string, string> => ({
  qc_pass_required: lang(
    'Record a quality pass before closing this batch.',
    'Rekodi ukaguzi wa ubora uliofaulu kabla ya kufunga kundi hili.',
  ),
  order_closed: lang('This order is already closed.', 'Oda hii imeshafungwa.'),
  order_not_found: lang('This order was not found.', 'Oda hii haikupatikana.'),
  catalogue_name_taken: lang('Another item already has this name.', 'Bidhaa nyingine tayari ina jina hili.'),
  permission_denied: lang('Your role does not allow this.', 'Jukumu lako haliruhusu hili.'),
});

export const actionFailed = () => lang('Action failed. Please retry.', 'Hatua haikufanikiwa. Jaribu tena.');

/** Our words for the refusal, else the server's sentence. A bare code tells the member nothing. */
export function actionFailureText(failure: Failure, codes: Record<string, string> = {}): string {
  if (isNetworkFailure(failure)) return actionFailed();
  return failureText(failure, { fallback: actionFailed(), order: ['message'], codes: { ...refusals(), ...codes } });
}
