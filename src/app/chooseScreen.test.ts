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
  ['offline field work of nobody', { ...offline, path: '/offline', hasQuery: true }, 'field work'],

  ['the first check under way', atStart, 'loading'],
  ['nobody signed in', { ...atStart, lastCheck: 'confirmed' }, 'sign-in'],
  ['a session that ended', { ...signedIn, lastCheck: 'unauthorized', offlineUser: crewUser }, 'sign-in'],
  ['a refusal with a code of its own', { ...atStart, lastCheck: 'failed' }, 'sign-in'],

  ['signed in', signedIn, 'offline-capable table'],
  ['signed in, on an online page', { ...signedIn, path: '/admin' }, 'online table'],
  ['signed in, on no page at all', { ...signedIn, path: '/nowhere' }, 'online table'],
  ['signed in, at the sign-in form', { ...signedIn, path: '/login' }, 'home redirect'],
  ['the same offline', { ...offline, offlineUser: crewUser, path: '/login' }, 'home redirect'],
  ['a temporary password', { ...signedIn, serverUser: newcomer }, 'online table'],
  ['a check that failed', { ...signedIn, lastCheck: 'failed', path: '/admin' }, 'online table'],

  ['the device starts offline', { ...offline, isBooting: true }, 'loading'],
  ['the device knows its user', { ...offline, offlineUser: crewUser }, 'offline-capable table'],
  ['an online page offline', { ...offline, offlineUser: crewUser, path: '/admin' }, 'connection required'],
  ['the device knows nobody', offline, 'no access'],
  ['a vault of the older format', { ...offline, isBooting: true, hasLegacyVault: true }, 'migration'],

  [
    'the server falls silent',
    { ...signedIn, lastCheck: 'unreachable', offlineUser: crewUser },
    'offline-capable table',
  ],
  ['silent, without a vault', { ...signedIn, lastCheck: 'unreachable' }, 'no access'],
  ['the server asks to wait', { ...signedIn, lastCheck: 'rate limited', path: '/admin' }, 'no access'],
  [
    'silent before a password is changed',
    { ...signedIn, serverUser: newcomer, lastCheck: 'unreachable', offlineUser: crewUser },
    'connection required',
  ],
  ['back online, user not confirmed yet', { ...atStart, offlineUser: crewUser, path: '/admin' }, 'loading'],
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
  ['any failed check', { ...signedIn, lastCheck: 'failed' }, true],
  ['the network gone', { ...signedIn, isOnline: false }, true],
  ['a server that leaves all questions open', { ...signedIn, isServerSilent: true }, true],
  ['an identity alone', { ...atStart, offlineUser: crewUser }, true],
])('decides whether screens can only use the device’s data: %s', (_, state, expected) => {
  expect(isLocalOnly(state)).toBe(expected);
});
