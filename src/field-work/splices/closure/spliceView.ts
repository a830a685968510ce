export type SpliceViewMode = 'diagram' | 'cards';

const viewKey = 'nrv.muffeSpliceView';
const vanKey = 'nrv.muffeSpliceVanMode';

export function readSpliceViewMode(): SpliceViewMode {
  const stored = read(viewKey);
  if (stored === 'diagram' || stored === 'cards') return stored;
  return window.innerWidth >= 768 ? 'diagram' : 'cards';
}

export function storeSpliceViewMode(mode: SpliceViewMode): void {
  store(viewKey, mode);
}

/**
 * Whether the van mode is on. It is dark regardless of the theme, to suit the light in the van where crews splice.
 */
export function readSpliceVanMode(): boolean {
  return read(vanKey) === 'on';
}

export function storeSpliceVanMode(isOn: boolean): void {
  store(vanKey, isOn ? 'on' : 'off');
}

function read(key: string): string | null {
  try {
    return localStorage.getItem(key);
  } catch {
    return null;
  }
}

function store(key: string, value: string): void {
  try {
    localStorage.setItem(key, value);
  } catch {
    // Without storage, the choice only lasts until the splices are closed.
  }
}
