/*
 * Runs WHMCS commands on a service or a domain. Both paths start by asking whether open forms may
 * be left, then hand act the question, the request and the wording for each outcome. When leaving
 * is refused they return undefined and send nothing. formsLetGo ties this to the forms on screen:
 * it rises once per agreed command, and a form that uses it as its key is rebuilt.
 */
import { signal } from '@preact/signals';
import type { Id } from '#contract/hosting/billing.ts';
import type { ModuleOutcome } from '#contract/hosting/records.ts';
import { lang } from '#core/language.ts';
import { mayLeaveForms } from '#ui/overlay/unsaved-guard.ts';
import { vocabulary } from '#ui/vocabulary.ts';
import { act } from '../frame/act.ts';
import { connector } from '../frame/connector.ts';

export const serviceCommands = vocabulary({
  create: ['Create (re-provision)', 'Unda upya'],
  suspend: ['Suspend', 'Simamisha'],
  unsuspend: ['Unsuspend', 'Rejesha'],
  terminate: ['Terminate', 'Sitisha'],
  changepassword: ['Change Password', 'Badilisha Nenosiri'],
});
export type ServiceCommand = (typeof serviceCommands.values)[number];

/**
 * The text is joined straight onto a finished sentence, so each variant brings its own leading
 * space, and no note is an empty string.
 */
function moduleActionNote({ verifiedAfterError, statusAfter = 'updated', message }: ModuleOutcome): string {
  if (verifiedAfterError)
    return lang(
      ` WHMCS timed out reporting back, but the service now reads "${statusAfter}" on WHMCS.`,
      ` WHMCS ilichelewa kujibu, lakini huduma sasa inasoma "${statusAfter}".`,
    );
  // The excluded message is a code and not wording for people, so it is kept off the screen.
  return message && message !== 'recovered_after_transient_whmcs_error' ? ` — ${message}` : '';
}

/**
 * A function and not a constant, so that the language is read when a command is run. Commands
 * without an entry, such as unsuspend, simply show no detail.
 */
const consequences = (): Partial<Record<ServiceCommand, string>> => ({
  create: lang(
    'This re-runs provisioning on the server and can overwrite the existing account.',
    'Hii inaunda akaunti upya na inaweza kufuta iliyopo.',
  ),
  suspend: lang('The customer loses access until the service is unsuspended.', 'Mteja hatapata huduma hadi irejeshwe.'),
  terminate: lang(
    'Terminate is irreversible — WHMCS cancels the service at the host or registrar.',
    'Kusitisha hakurudishwi — WHMCS inafuta huduma kwenye seva.',
  ),
});

/** Changes once what was typed is let go for a command, so that its form starts afresh. */
export const formsLetGo = signal(0);

async function mayLetFormsGo(): Promise<boolean> {
  const isAgreed = await mayLeaveForms();
  // Raised only on consent, since the new value throws away what was typed. Only the change
  // matters, not the number.
  if (isAgreed) formsLetGo.value += 1;
  return isAgreed;
}

/** The service is read again afterwards, and with it the form that shows it. */
export async function serviceAction(
  serviceId: string,
  action: ServiceCommand,
  passwords?: { newPassword: string; currentPassword?: string },
) {
  // Has to come before act: the reading that follows a command would otherwise meet a form with
  // unsaved input.
  if (!(await mayLetFormsGo())) return undefined;
  const label = serviceCommands.label(action);
  // Labels that work as verbs go straight into the sentence: "Suspend service #12?". The other two
  // are quoted instead: Run "Change Password" on service #12?
  const isVerb = !['create', 'changepassword'].includes(action);
  const ask = {
    title: isVerb
      ? lang(`${label} service #${serviceId}?`, `${label} huduma #${serviceId}?`)
      : lang(`Run "${label}" on service #${serviceId}?`, `Tekeleza "${label}" kwa huduma #${serviceId}?`),
    message: lang(
      'WHMCS runs the module command for this service on its server.',
      'WHMCS itatekeleza amri hii kwenye seva ya huduma.',
    ),
    detail: consequences()[action],
    okText: label,
    danger: action === 'terminate',
  };
  // The key holds both service and action, so suspending service 12 and terminating it are told
  // apart, as are equal commands on two services.
  return act({
    key: `svc:${serviceId}:${action}`,
    ask,
    asksFor: action === 'suspend' && {
      label: lang('Suspension reason (optional)', 'Sababu ya kusimamisha (si lazima)'),
      placeholder: lang('e.g. non-payment', 'mf. hajalipa'),
    },
    running: lang(
      `${label} running on service #${serviceId} — waiting for WHMCS…`,
      `${label}: huduma #${serviceId} — inasubiri WHMCS…`,
    ),
    // An empty reason becomes undefined instead of an empty string. Spreading passwords adds
    // nothing when they were not given, so the other commands send no password fields.
    request: (reason) =>
      connector.call('POST /whmcs-connector/services/:serviceId/action', {
        params: { serviceId },
        body: { action, suspendReason: reason || undefined, ...passwords },
      }),
    // The note follows the sentence because a command can count as done although WHMCS timed out,
    // and the reader should learn the status it was confirmed by.
    done: (outcome) =>
      lang(`${label} applied on service #${serviceId}.`, `${label}: imetekelezwa kwa huduma #${serviceId}.`) +
      moduleActionNote(outcome),
    failed: lang(
      isVerb ? `Failed to ${action} service #${serviceId}` : `${label} failed on service #${serviceId}`,
      `${label}: imeshindwa kwa huduma #${serviceId}`,
    ),
  });
}

/**
 * Wording for the three registrar commands, built at each call so that it follows the language.
 * The two that act for good at the registrar are marked as danger; asking for the code is not.
 */
const domainCommands = () => ({
  register: {
    okText: lang('Register', 'Sajili'),
    message: lang(
      'Sends the Register command to the registrar (assigns one first when the domain has none).',
      'Inatuma amri ya kusajili kwa msajili (anawekwa kwanza kama hayupo).',
    ),
    detail: lang(
      'This registers the domain for real at the registrar and cannot be undone.',
      'Kikoa kinasajiliwa kweli, na haiwezi kutenduliwa.',
    ),
    danger: true,
  },
  renew: {
    okText: lang('Renew domain', 'Huisha kikoa'),
    message: lang('Sends the Renew command to the registrar.', 'Inatuma amri ya kuhuisha kwa msajili.'),
    detail: lang(
      'This renews the registration for real at the registrar — it costs money and cannot be undone.',
      'Usajili unahuishwa kweli — inagharimu pesa na haiwezi kutenduliwa.',
    ),
    danger: true,
  },
  epp: {
    okText: lang('Request EPP code', 'Omba namba ya EPP'),
    message: lang(
      'Asks the registrar to issue the transfer (EPP) code.',
      'Inamwomba msajili atoe namba ya uhamisho (EPP).',
    ),
    detail: lang('WHMCS emails the code to the client.', 'WHMCS inamtumia mteja namba kwa barua pepe.'),
  },
});

/**
 * Follows the same course as serviceAction, with the wording taken from domainCommands. The title
 * is added here because it needs the domain's id.
 */
async function runDomainCommand(id: Id, command: 'register' | 'renew' | 'epp') {
  if (!(await mayLetFormsGo())) return undefined;
  const ask = domainCommands()[command];
  // The button's text doubles as the command's name in the title, progress and result.
  const label = ask.okText;
  return act({
    key: `dom:${id}:${command}`,
    ask: { ...ask, title: lang(`${label} — domain #${id}?`, `${label} — kikoa #${id}?`) },
    running: lang(
      `${label} running on domain #${id} — waiting for WHMCS…`,
      `${label}: kikoa #${id} — inasubiri WHMCS…`,
    ),
    request: () =>
      connector.call('POST /whmcs-connector/domains/:domainId/command', {
        params: { domainId: String(id) },
        body: { command },
      }),
    // Parts that are missing drop out before the join. With a registrar assigned and no message,
    // domain 5 gives "Register done on domain #5. Registrar set to …."
    done: ({ registrarAssigned, message }) =>
      [
        lang(`${label} done on domain #${id}.`, `${label}: imekamilika kwa kikoa #${id}.`),
        registrarAssigned && lang(`Registrar set to ${registrarAssigned}.`, `Msajili ni ${registrarAssigned}.`),
        message && `— ${message}`,
      ]
        .filter(Boolean)
        .join(' '),
    failed: lang(`Failed: ${label.toLowerCase()} on domain #${id}`, `${label}: imeshindwa kwa kikoa #${id}`),
  });
}

/**
 * Menu entries for one domain, in the order shown. Labels are worded when the list is built; the
 * command itself starts only when an entry is run.
 */
export const domainActions = (id: Id) =>
  (['renew', 'register', 'epp'] as const).map((command) => ({
    label: domainCommands()[command].okText,
    // The promise is returned, so whoever runs the entry can wait for the command to end.
    run: () => runDomainCommand(id, command),
  }));
