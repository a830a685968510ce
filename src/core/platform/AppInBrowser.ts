import { WebPlugin } from '@capacitor/core';
import type { AppPlugin } from './androidPlugins.ts';

/** The App plugin in a browser: reports whether the page is visible, but has no installed build. */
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
