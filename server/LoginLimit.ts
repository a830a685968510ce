import { Refusal } from './Refusal.ts';

const allowedAttempts = 10;
const period = 5 * 60_000;

/** Stops guessing: ten wrong passwords for one login, and it has to wait until the five minutes are over. */
export class LoginLimit {
  readonly #attempts = new Map<string, { count: number; readonly until: number }>();

  /** Call it before the password is checked, which takes its time: many guesses at once count each. */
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
