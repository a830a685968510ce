import { WebPlugin } from '@capacitor/core';
import type { AppPlugin } from './androidPlugins.ts';

/** What the App plugin can tell in a browser: whether the page is being looked at, but no build. */
export class AppInBrowser extends WebPlugin implements Pick<AppPlugin, 'getInfo'> {
  constructor() {
    super();
    document.addEventListener('visibilitychange', () => {
      this.notifyListeners('appStateChange', { isActive: !document.hidden });
    });
  }

  getInfo(): never {
    throw this.unavailable('A browser has no installed build.');
  }
}
