/*
 * Builds icon components for six foods with lucide's own factory, so they take the same size and
 * stroke props as the library's icons and can sit in the same lookup table. The `key` in each
 * shape is its React key and has to be unique within that icon.
 */
import { createLucideIcon } from 'lucide-react';

/** Foods missing from the icon set, drawn with the same grid and stroke. */
export const Butter = createLucideIcon('butter', [
  ['path', { key: 'block', d: 'M3 15h18v4H3zM6 15V8l3-3h8l1 3v7M6 8h12M9 5v10' }],
]);

export const Chocolate = createLucideIcon('chocolate', [
  ['rect', { key: 'bar', x: '5', y: '3', width: '14', height: '18', rx: '2' }],
  ['path', { key: 'squares', d: 'M12 3v18M5 9h14M5 15h14' }],
]);

export const Onion = createLucideIcon('onion', [
  ['path', { key: 'bulb', d: 'M10 3l2 4 2-4M12 7c-2 3-8 5-8 10a8 5 0 0 0 16 0c0-5-6-7-8-10Z' }],
  ['path', { key: 'layer', d: 'M12 7c-2 4-4 7-4 10s2 5 4 5c2 0 4-2 4-5s-2-6-4-10Z' }],
]);

export const Tomato = createLucideIcon('tomato', [
  ['path', { key: 'fruit', d: 'M12 7C7 3 3 7 3 13a9 8 0 0 0 18 0c0-6-4-10-9-6Z' }],
  ['path', { key: 'stem', d: 'M12 3v4M8 5l4 2-3 3 3-1 3 1-3-3 4-2' }],
]);

/**
 * The `h.01` strokes are almost without length; lucide's round line caps turn them into dots, here
 * the holes in the cheese.
 */
export const Cheese = createLucideIcon('cheese', [
  ['path', { key: 'wedge', d: 'm3 10 12-6 6 6v10H3Zm0 0h18M7 14h.01M16 16h.01M11 18h.01' }],
]);

export const Seasoning = createLucideIcon('seasoning', [
  ['rect', { key: 'jar', x: '7', y: '8', width: '10', height: '13', rx: '2' }],
  ['path', { key: 'lid', d: 'M8 8V4h8v4M10 4V2M14 4V2M10 13h.01M14 16h.01M10 18h.01' }],
]);
