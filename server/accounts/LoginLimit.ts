import { Refusal } from '../Refusal.ts';

const allowedFailures = 10;
const period = 5 * 60_000;

/** Stops guessing: ten wrong passwords for one login, and it has to wait until the five minutes are over. */
export class LoginLimit {
  readonly #failures = new Map<string, { count: number; readonly until: number }>();

  check(login: string): void {
    const failures = this.#failures.get(login);
    if (failures === undefined) return;
    const remaining = failures.until - Date.now();
    if (remaining <= 0) this.#failures.delete(login);
    else if (failures.count >= allowedFailures) {
      throw new Refusal(429, 'RATE_LIMITED', Math.ceil(remaining / 1000));
    }
  }

  countFailure(login: string): void {
    const failures = this.#failures.get(login) ?? { count: 0, until: Date.now() + period };
    failures.count += 1;
    this.#failures.set(login, failures);
  }

  forget(login: string): void {
    this.#failures.delete(login);
  }
}
