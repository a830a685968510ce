export type Appearance = 'light' | 'dark';

const storageKey = 'nrv.theme';

/** Applies the appearance that the user last chose on this device. */
export function applyStoredAppearance(): void {
  document.documentElement.dataset.theme = readStored();
}

export function currentAppearance(): Appearance {
  return document.documentElement.dataset.theme === 'dark' ? 'dark' : 'light';
}

/** Applies to the open page, even if the browser refuses to store the choice. */
export function chooseAppearance(appearance: Appearance): void {
  document.documentElement.dataset.theme = appearance;
  try {
    localStorage.setItem(storageKey, appearance);
  } catch {
    // Without storage, the next start is light again.
  }
}

function readStored(): Appearance {
  try {
    return localStorage.getItem(storageKey) === 'dark' ? 'dark' : 'light';
  } catch {
    return 'light';
  }
}
