import { createRoot } from 'react-dom/client';
import './core/ui/tokens.css';
import './core/ui/look.css';

const root = document.getElementById('root');
if (root) createRoot(root).render(<main className="v-content">Duderedi Zuziv</main>);
