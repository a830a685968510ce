import { createRoot } from 'react-dom/client';
import '../src/core/ui/tokens.css';
import '../src/core/ui/look.css';
import { DevicePage } from './offline/DevicePage.tsx';
import { openDevice } from './offline/openDevice.ts';

// Also available in the console, and to tests that open the page in several tabs.
window.device = openDevice();

const root = document.getElementById('root');
if (root) createRoot(root).render(<DevicePage device={window.device} />);
