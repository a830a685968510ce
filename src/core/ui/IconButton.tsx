import type { LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { RunButton } from './RunButton.tsx';

interface Props {
  readonly icon?: LucideIcon;
  /** Read by screen readers and shown as a tooltip. */
  readonly label: string;
  readonly disabled?: boolean;
  readonly isRunning?: boolean;
  readonly isPressed?: boolean;
  /** Whether the part of the page that the button opens is open. */
  readonly isExpanded?: boolean;
  readonly onPress: () => void;
  /** Content that replaces the icon. */
  readonly children?: ReactNode;
}

/** A toolbar button that only shows an icon. */
export function IconButton(props: Props) {
  const { icon: Icon, label, disabled, isRunning, isPressed, isExpanded, onPress, children } = props;
  return (
    <RunButton
      className="icon"
      title={label}
      aria-label={label}
      aria-pressed={isPressed}
      aria-expanded={isExpanded}
      disabled={disabled}
      isRunning={isRunning}
      onClick={onPress}
    >
      {Icon && <Icon size={22} aria-hidden />}
      {children}
    </RunButton>
  );
}
