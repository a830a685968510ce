import { hashPassword } from '../accounts/passwords.ts';

export const demoPassword = process.env.DEMO_PASSWORD ?? 'fibre-to-the-home';

let hash: Promise<string> | undefined;

/** Hashing takes its time on purpose; every account of the demo company and every server of a test run share one. */
export function hashDemoPassword(): Promise<string> {
  hash ??= hashPassword(demoPassword);
  return hash;
}
