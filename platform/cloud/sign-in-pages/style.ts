import { borderRadius, color } from '#shared/theme'

/** The look of the application's own windows, which these pages stand in for while somebody signs in. */
export const style = `
@font-face {
  font-family: Archivo;
  src: url(/assets/archivo.woff2) format('woff2');
  font-weight: 100 900;
  font-display: swap;
}
:root {
  color-scheme: light dark;
  --page: ${color.bg_light};
  --card: #ffffff;
  --line: ${color.border};
  --text: ${color.primary_dark};
  --quiet: ${color.neutral};
  --link: ${color.primary};
  --field: #ffffff;
  --field-line: ${color.neutral_light};
  --button: ${color.primary};
  --button-over: ${color.primary_dark};
  --on-button: #ffffff;
  --error: ${color.error};
}
@media (prefers-color-scheme: dark) {
  :root {
    --page: ${color.primary_intense};
    --card: #0b2133;
    --line: #24455e;
    --text: ${color.dark_text};
    --quiet: #9bb0bf;
    --link: #8fc6e0;
    --field: #081b2b;
    --field-line: ${color.primary_medium};
    --button: #8fc6e0;
    --button-over: #b4dbed;
    --on-button: ${color.primary_intense};
    --error: #f79a94;
  }
}
* { box-sizing: border-box; }
body {
  min-height: 100vh;
  margin: 0;
  display: flex;
  flex-direction: column;
  background: var(--page);
  color: var(--text);
  font: 1rem/1.5 Archivo, 'Segoe UI', system-ui, sans-serif;
}
/* The window has no title bar of its own: it is moved by this strip, and its buttons lie on the right. */
header {
  position: sticky;
  top: 0;
  z-index: 1;
  display: flex;
  align-items: center;
  min-height: 2rem;
  padding: 0 10rem 0 0.5rem;
  background: ${color.primary_dark};
  app-region: drag;
}
main { width: 100%; max-width: 28rem; margin: auto; padding: 1.5rem 1rem; }
.card {
  padding: 1.75rem 2rem;
  background: var(--card);
  border: 1px solid var(--line);
  border-radius: ${borderRadius.card};
}
.title { display: flex; align-items: center; gap: 0.75rem; margin-bottom: 1.5rem; }
.mark { flex: none; width: 2.75rem; height: 2.75rem; }
h1 { margin: 0; font-size: 1.563rem; font-weight: 650; line-height: 1.25; text-wrap: balance; }
p { margin: 0 0 1.5rem; overflow-wrap: anywhere; }
.field { margin-bottom: 1rem; }
.field label { display: block; margin-bottom: 0.375rem; font-weight: 600; }
.field :is(input, textarea) {
  width: 100%;
  min-height: 3rem;
  padding: 0.5rem 0.875rem;
  background: var(--field);
  border: 1px solid var(--field-line);
  border-radius: ${borderRadius.md};
  color: inherit;
  font: inherit;
}
.field :is(input, textarea)[aria-invalid] { border: 2px solid var(--error); padding: 0.4375rem 0.8125rem; }
.hint, .error { margin: 0.375rem 0 0; font-size: 0.9rem; }
.hint { color: var(--quiet); }
.error { color: var(--error); font-weight: 600; }
.check { display: flex; align-items: center; gap: 0.75rem; min-height: 2.75rem; cursor: pointer; }
.check[hidden] { display: none; }
.check input {
  appearance: none;
  flex: none;
  display: grid;
  width: 1.375rem;
  height: 1.375rem;
  margin: 0;
  background: var(--field);
  border: 1px solid var(--field-line);
  border-radius: ${borderRadius.sm};
}
.check input:checked { background: var(--button); border-color: var(--button); }
.check input:checked::before {
  content: '';
  margin: 0.25rem;
  background: var(--on-button);
  clip-path: polygon(0 52%, 14% 38%, 37% 62%, 86% 10%, 100% 25%, 37% 92%);
}
@media (forced-colors: active) { .check input { appearance: auto; } }
fieldset { margin: 0 0 1.5rem; padding: 0; border: 0; min-width: 0; }
fieldset > .hint { margin-bottom: 1rem; }
legend { margin-bottom: 0.5rem; padding: 0; font-size: 1.125rem; font-weight: 650; overflow-wrap: anywhere; }
.phrases { margin: 0 0 1.5rem; padding: 0; list-style: none; }
.phrases li {
  padding: 0.625rem 0;
  border-top: 1px solid var(--line);
  font-weight: 600;
}
.mail { padding: 1rem 0; border-top: 1px solid var(--line); overflow-wrap: anywhere; }
.mail h2 { margin: 0; font-size: 1.125rem; line-height: 1.35; }
.mail p { margin: 0.375rem 0; }
.mail a { display: inline-block; padding-block: 0.5rem; }
details { margin: 0.375rem 0; }
summary { padding-block: 0.375rem; font-weight: 600; cursor: pointer; }
pre { max-height: 20rem; margin: 0.375rem 0; overflow: auto; font-size: 0.875rem; white-space: pre-wrap; }
blockquote { margin: 0.375rem 0; padding-left: 0.75rem; border-left: 3px solid var(--line); }
kbd { font: inherit; font-weight: 600; white-space: nowrap; }
.button {
  display: flex;
  align-items: center;
  justify-content: center;
  width: 100%;
  min-height: 3rem;
  margin-top: 1rem;
  padding: 0.625rem 1.25rem;
  background: var(--button);
  border: 1px solid var(--button);
  border-radius: ${borderRadius.md};
  color: var(--on-button);
  font: inherit;
  font-weight: 600;
  text-align: center;
  text-decoration: none;
  overflow-wrap: anywhere;
  cursor: pointer;
}
.button:hover { background: var(--button-over); border-color: var(--button-over); }
.button.second { background: transparent; border-color: var(--field-line); color: var(--text); }
.button.second:hover { border-color: var(--text); }
.other { margin: 1rem 0 0; text-align: center; }
a { color: var(--link); font-weight: 600; text-underline-offset: 0.2em; }
.other a { display: inline-block; padding: 0.5rem; }
header a {
  padding: 0.25rem 0.5rem;
  color: ${color.bg_light};
  font-size: 0.875rem;
  font-weight: 500;
  line-height: 1.25rem;
  text-decoration: none;
  app-region: no-drag;
}
header a::before { content: '← ' / ''; }
header a:hover { text-decoration: underline; }
:focus-visible { outline: 2px solid var(--link); outline-offset: 2px; }
header :focus-visible { outline-color: ${color.bg_light}; outline-offset: -2px; }
@media (max-width: 26rem) {
  main { padding: 0.5rem 0 1rem; margin-top: 0; }
  .card { padding: 1rem 1.25rem; background: none; border: 0; }
}
@media (max-height: 40rem) {
  .title { margin-bottom: 1rem; }
  .field { margin-bottom: 0.75rem; }
}
`

/**
 * Lets people check the password they typed or dictated, which is hidden again before it is sent, and go on
 * where their text ends. The form carries a secret that only pages of this address can read.
 */
export const script = `
const focused = document.querySelector('input[autofocus][value]')
if (focused) {
  // Browsers refuse a selection in a field for an address, but not the text anew.
  const { value } = focused
  focused.value = ''
  focused.value = value
}
for (const field of document.querySelectorAll('[aria-invalid]')) {
  // Whoever writes it anew isn't told all the while that it is wrong.
  field.addEventListener('input', () => {
    field.removeAttribute('aria-invalid')
    document.getElementById(field.name + '-note').className = 'hint'
  }, { once: true })
}
const secret = document.querySelector('[name=browser]')
if (secret) secret.value = localStorage.browser ??= crypto.randomUUID()
const box = document.querySelector('#show-password')
if (box) {
  const field = document.querySelector('#password')
  const update = () => { field.type = box.checked ? 'text' : 'password' }
  box.closest('label').hidden = false
  box.addEventListener('change', update)
  field.form.addEventListener('submit', () => { field.type = 'password' })
  addEventListener('pageshow', update)
}
`
