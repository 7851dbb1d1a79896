export function showCaseFile(): void {}
