const STORED_IDS = [
  /^([a-z][a-z\d]{0,24}-)?[\da-f]{8}-[\da-f]{4}-[1-5][\da-f]{3}-[89ab][\da-f]{3}-[\da-f]{12}$/i,
  /^(cli|mat|pty|usr|hrg|hrp|act|dtpl|djob|rfr|rfp|inv|fin|doc|fil|apt|tsk|ewall)_[a-z\d]+$/i,
  /^[a-z]{2,8}_[\da-f]{10,}$/i,
];

/** Some names of cases, people and papers were stored as an id, which nobody should read. */
export const isStoredId = (text: string): boolean => STORED_IDS.some((shape) => shape.test(text));

/** "[KF-01] [2026] Mrisho v Bahari" is "Mrisho v Bahari". */
export const withoutFileCodes = (name: string): string => name.trim().replace(/^(\[[^\]]*\]\s*)+/, '');
