import '@fontsource-variable/archivo'
import { createRoot } from 'react-dom/client'
import { App } from './app.tsx'
import './style.css'
import { pageTexts } from './opened-page.ts'
import { locale } from './texts.ts'
import { applyTheme } from './theme.ts'

applyTheme()
document.documentElement.lang = locale
document.title = `${pageTexts.title} – Norvanta`
const root = document.querySelector('#root')
if (root) createRoot(root).render(<App />)
