/*
 * Lets a part of the component tree replace the lookup of drawings; without a provider, the
 * drawings already loaded are used.
 */
import { createContext, use } from 'react';
import { findLoadedEmoji, findLoadedIcon } from './drawings.ts';

/** The source of drawings that need no loading. */
export interface IconResolver {
  id: string;
  /**
   * Undefined makes the icon components load the drawing themselves.
   */
  resolveIcon(name: string): string | undefined;
  resolveEmoji(code: string): string | undefined;
}

export const defaultIconResolver: IconResolver = {
  id: 'default-lucide-fluent',
  resolveIcon: findLoadedIcon,
  resolveEmoji: findLoadedEmoji,
};

export const IconResolverContext = createContext(defaultIconResolver);

export const useIconResolver = () => use(IconResolverContext);
