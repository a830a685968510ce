import { hashPassword } from '../accounts/passwords.ts';

export const demoPassword = process.env.DEMO_PASSWORD ?? 'fibre-to-the-home';

let hash: Promise<string> | undefined;

/** Hashing is slow on purpose, so all accounts of the demo company and all servers of a test run share one hash. */
export function hashDemoPassword(): Promise<string> {
  hash ??= hashPassword(demoPassword);
  return hash;
}
