/** What a list works out from a record. One that is odd must not take the whole list away. */
export function safely<Value>(work: () => Value): Value | undefined;
export function safely<Value>(work: () => Value, otherwise: Value): Value;
export function safely<Value>(work: () => Value, otherwise?: Value): Value | undefined {
  try {
    return work();
  } catch (error) {
    reportError(error);
    return otherwise;
  }
}
