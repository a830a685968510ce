import { Refusal } from './Refusal.ts';

const allowedAttempts = 10;
const period = 5 * 60_000;

/** Limits password guessing: after too many attempts, a login is blocked until the period is over. */
export class LoginLimit {
  readonly #attempts = new Map<string, { count: number; readonly until: number }>();

  /**
   * Call this before checking the password. The check takes time, so parallel guesses would otherwise slip through.
   */
  countAttempt(login: string): void {
    const now = Date.now();
    const known = this.#attempts.get(login);
    const attempts = known && known.until > now ? known : { count: 0, until: now + period };
    if (attempts.count >= allowedAttempts) {
      throw new Refusal(429, 'RATE_LIMITED', Math.ceil((attempts.until - now) / 1000));
    }
    attempts.count += 1;
    this.#attempts.set(login, attempts);
  }

  forget(login: string): void {
    this.#attempts.delete(login);
  }
}
