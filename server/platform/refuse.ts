/** A request that the server declines. Thrown inside a route, it undoes all that the route wrote. */
export class Refusal extends Error {
  readonly status: number;
  readonly error: string;
  readonly details: object;

  constructor(status: number, error: string, message: string, details: object = {}) {
    super(message);
    this.status = status;
    this.error = error;
    this.details = details;
  }
}

/** Ends the request with `{ error, message, ...details }`. */
export function refuse(status: number, error: string, message: string, details?: object): never {
  throw new Refusal(status, error, message, details);
}
