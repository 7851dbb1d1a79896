/** Followed by the event and the company. */
export const QUEUE_KEY = 'solvane.gate.queue:';

export const hasWaitingAdmissions = () => Object.keys(localStorage).some((key) => key.startsWith(QUEUE_KEY));
