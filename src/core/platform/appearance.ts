export type Appearance = 'light' | 'dark';

const storageKey = 'nrv.theme';

/** Draws the page as the user last chose it on this device. */
export function applyStoredAppearance(): void {
  document.documentElement.dataset.theme = readStored();
}

export function currentAppearance(): Appearance {
  return document.documentElement.dataset.theme === 'dark' ? 'dark' : 'light';
}

/** Holds for the open page even where the browser refuses to store it. */
export function chooseAppearance(appearance: Appearance): void {
  document.documentElement.dataset.theme = appearance;
  try {
    localStorage.setItem(storageKey, appearance);
  } catch {
    // The next start is light again.
  }
}

function readStored(): Appearance {
  try {
    return localStorage.getItem(storageKey) === 'dark' ? 'dark' : 'light';
  } catch {
    return 'light';
  }
}
