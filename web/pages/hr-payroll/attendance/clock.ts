/*
 * Clocks an employee in or out, adding the device's position when one can be had in time. A
 * missing position never stops the clocking: the request then goes without coordinates.
 */
import type { WorkedTime } from '#contract/hr-payroll/time-requests.ts';
import { lang } from '#core/language.ts';
import { hrData } from '#features/hr/hr-data.ts';
import { runRequest } from '#ui/actions/run-request.ts';

const POSITION_WAIT_MS = 5000;
const OLDEST_POSITION_MS = 60_000;

/**
 * The promise never rejects. The first of the timer, the position and the error settles it, and
 * later calls of resolve do nothing. Without geolocation the timer is set to 0, so the empty
 * answer comes almost at once.
 */
function devicePosition(): Promise<{ lat?: number; lng?: number }> {
  return new Promise((resolve) => {
    // The device's own time-out does not run while it waits for the person's permission.
    setTimeout(() => resolve({}), navigator.geolocation ? POSITION_WAIT_MS : 0);
    navigator.geolocation?.getCurrentPosition(
      ({ coords }) => resolve({ lat: coords.latitude, lng: coords.longitude }),
      () => resolve({}),
      { timeout: POSITION_WAIT_MS, maximumAge: OLDEST_POSITION_MS },
    );
  });
}

/**
 * 125 worked minutes read "2h 5m", and overtime is added only when it is above zero.
 */
function clockedOut({ workedMinutes = 0, overtimeMinutes = 0 }: WorkedTime): string {
  const worked = `${Math.floor(workedMinutes / 60)}h ${workedMinutes % 60}m`;
  return lang('Clocked out · ', 'Ametoka · ') + worked + (overtimeMinutes > 0 ? ` (OT ${overtimeMinutes}m)` : '');
}

/**
 * The position is awaited inside the request, so up to five seconds of waiting count as part of
 * it. Clocking out takes its message from the reply, which holds the worked time.
 */
export function hrClock(employeeId: string, direction: 'in' | 'out'): Promise<boolean> {
  return runRequest({
    request: async () =>
      hrData.call(`POST /hr-payroll/attendance/clock-${direction}`, {
        body: { employeeId, source: 'web', ...(await devicePosition()) },
      }),
    success: direction === 'in' ? lang('Clocked in', 'Ameingia') : clockedOut,
    failure: lang('Clock failed', 'Imeshindwa kurekodi muda'),
  });
}
