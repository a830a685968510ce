import { expect, test } from 'vitest';
import { crewUser } from '../core/contracts/userFixtures.ts';
import { chooseScreen, findViewer, isLocalOnly, type RootState, type Screen } from './chooseScreen.ts';

const newcomer = { ...crewUser, mustChangePassword: true };
const atStart: RootState = {
  path: '/home',
  hasQuery: false,
  isOnline: true,
  serverUser: undefined,
  lastCheck: 'none yet',
  isServerSilent: false,
  offlineUser: undefined,
  isBooting: false,
  hasLegacyVault: false,
};
const signedIn = { ...atStart, serverUser: crewUser, lastCheck: 'confirmed' } as const;
const offline = { ...atStart, isOnline: false };

test.each<[string, Partial<RootState>, Screen]>([
  ['offline field work without a query', { ...signedIn, path: '/offline' }, 'home redirect'],
  ['offline field work', { ...signedIn, path: '/offline', hasQuery: true }, 'field work'],
  ['offline field work without a user', { ...offline, path: '/offline', hasQuery: true }, 'field work'],

  ['the first session check is pending', atStart, 'loading'],
  ['nobody signed in', { ...atStart, lastCheck: 'confirmed' }, 'sign-in'],
  ['the session has ended', { ...signedIn, lastCheck: 'unauthorized', offlineUser: crewUser }, 'sign-in'],
  ['the first session check has failed', { ...atStart, lastCheck: 'failed' }, 'sign-in'],

  ['signed in', signedIn, 'offline-capable table'],
  ['signed in, on an online page', { ...signedIn, path: '/admin' }, 'online table'],
  ['signed in, at an unknown address', { ...signedIn, path: '/nowhere' }, 'online table'],
  ['signed in, at the sign-in form', { ...signedIn, path: '/login' }, 'home redirect'],
  ['offline, at the sign-in form', { ...offline, offlineUser: crewUser, path: '/login' }, 'home redirect'],
  ['signed in with a temporary password', { ...signedIn, serverUser: newcomer }, 'online table'],
  [
    'signed in, the last session check has failed',
    { ...signedIn, lastCheck: 'failed', path: '/admin' },
    'online table',
  ],

  ['offline, the vault is still opening', { ...offline, isBooting: true }, 'loading'],
  ['offline with a valid identity', { ...offline, offlineUser: crewUser }, 'offline-capable table'],
  [
    'offline, on an online page',
    { ...offline, offlineUser: crewUser, path: '/admin' },
    'connection required',
  ],
  ['offline without an identity', offline, 'no access'],
  ['offline with a legacy vault', { ...offline, isBooting: true, hasLegacyVault: true }, 'migration'],

  [
    'the server is unreachable',
    { ...signedIn, lastCheck: 'unreachable', offlineUser: crewUser },
    'offline-capable table',
  ],
  ['the server is unreachable, without an identity', { ...signedIn, lastCheck: 'unreachable' }, 'no access'],
  [
    'rate limited, without an identity',
    { ...signedIn, lastCheck: 'rate limited', path: '/admin' },
    'no access',
  ],
  [
    'the server is unreachable before a temporary password is changed',
    { ...signedIn, serverUser: newcomer, lastCheck: 'unreachable', offlineUser: crewUser },
    'connection required',
  ],
  [
    'back online, the user isn’t confirmed yet',
    { ...atStart, offlineUser: crewUser, path: '/admin' },
    'loading',
  ],
])('chooses the screen: %s', (_, state, screen) => {
  expect(chooseScreen({ ...atStart, ...state })).toBe(screen);
});

test('shows the screens of the server’s user, or of the device’s user if the server has named none', () => {
  const silent = { ...signedIn, lastCheck: 'unreachable' } as const;
  const stored = { ...crewUser, name: 'as stored' };

  expect(findViewer({ ...silent, offlineUser: stored })).toBe(crewUser);
  expect(findViewer({ ...offline, offlineUser: stored })).toBe(stored);
  expect(findViewer(silent)).toBeUndefined();
  expect(findViewer({ ...silent, lastCheck: 'unauthorized', offlineUser: stored })).toBeUndefined();
});

test.each<[string, RootState, boolean]>([
  ['a confirmed session', signedIn, false],
  ['a failed session check', { ...signedIn, lastCheck: 'failed' }, true],
  ['no network', { ...signedIn, isOnline: false }, true],
  ['a server that doesn’t answer', { ...signedIn, isServerSilent: true }, true],
  ['only an offline identity', { ...atStart, offlineUser: crewUser }, true],
])('decides whether screens can only use the device’s data: %s', (_, state, expected) => {
  expect(isLocalOnly(state)).toBe(expected);
});
